#include "game/designer/widgets/tray.h"

#include "canvas/canvas.h"
#include "object/type.h"

TYPE(ClothingDesignerTray, "Vantor.VIX.ClothingDesigner.ClothingDesignerTray") {
  type.Base<Panel>();
  type.Field("Carousel", &ClothingDesignerTray::_carousel);
  type.Field("Overhang", &ClothingDesignerTray::Overhang);
}

void ClothingDesignerTray::OnWake() {
  Panel::OnWake();
  _carousel->CellClicked.Add(this, &ClothingDesignerTray::OnClicked);
  _carousel->CellAdded.Add(this, &ClothingDesignerTray::OnCellAdded);
  const auto group = GetComponent<CanvasGroup>();
  if (!group) return;
  group->SetAlpha(0);
  ShowStartedEvent.Add(this, [group] { group->SetAlpha(1); });
  HiddenEvent.Add(this, [group] { group->SetAlpha(0); });
}

void ClothingDesignerTray::Fill(std::vector<ClothingDesignerCarouselCell> cells) {
  _carousel->Clear();
  for (ClothingDesignerCarouselCell& cell : cells) _carousel->Add(std::move(cell));
  _carousel->Select(_selectedCarouselItemID);
}

void ClothingDesignerTray::SetSelectedCarouselItem(std::string id) {
  _selectedCarouselItemID = std::move(id);
  _carousel->Select(_selectedCarouselItemID);
}

void ClothingDesignerTray::OnClicked(ClothingDesignerCarousel::Cell cell) {
  if (!IsShownOrShowing()) return;
  OnCellClicked(cell);
  Chosen();
}
