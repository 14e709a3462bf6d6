/*
 * Shows saved designs as cells and reports which one is tapped. SetItems keeps the designs, fills
 * the tray with their ids and lets the thumbnails arrive later, while OnCellClicked finds the
 * design again by the cell's id. The bin's panel comes and goes with the tray until FeedBin has
 * been called.
 */
#include "game/designer/widgets/inventory_tray.h"

#include "animation/animator.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/designer/widgets/dialog.h"
#include "game/designer/widgets/wobble_effect.h"
#include "object/type.h"

TYPE(ClothingDesignerInventoryUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerInventoryUI") {
  type.Base<ClothingDesignerTray>();
  type.Field("Dialog", &ClothingDesignerInventoryUI::_dialog);
  type.Field("TrashBinAnimator", &ClothingDesignerInventoryUI::_trashBinAnimator);
  type.Field("TrashBinPanel", &ClothingDesignerInventoryUI::_trashBinPanel);
}

void ClothingDesignerInventoryUI::SetItems(std::vector<SavedDesigns::Design> designs) {
  _designs = std::move(designs);
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const SavedDesigns::Design& design : _designs) cells.push_back({.ID = design->ID()});
  Fill(std::move(cells));
  for (const SavedDesigns::Design& design : _designs) {
    // Design and cell meet by id, so ids have to differ: Find would give the first cell twice.
    const ClothingDesignerCarousel::Cell cell = Carousel().Find(design->ID());
    design->LoadThumbnail().Completed().Add(cell.Get(), [cell](const Request<>& loaded) {
      // A load without a texture leaves the cell as it was.
      if (const Handle<Texture>& thumbnail = loaded.As<Handle<Texture>>().Result())
        cell->SetPicture(Sprite::Make(thumbnail));
    });
  }
  if (_designs.empty()) return;
  // The last cell wobbles, so the caller's order decides which design that is.
  if (const auto wobble = Carousel().Cells().back()->GetComponent<ClothingDesignerWobbleEffect>())
    wobble->SetEnabled(true);
}

void ClothingDesignerInventoryUI::OnCellClicked(ClothingDesignerCarousel::Cell cell) {
  for (const SavedDesigns::Design& design : _designs)
    if (cell->Is(design->ID())) return ItemSelected(design);
}

void ClothingDesignerInventoryUI::Show() {
  ClothingDesignerTray::Show();
  if (_trashBinPanel) _trashBinPanel->Show();
}

void ClothingDesignerInventoryUI::Hide() {
  ClothingDesignerTray::Hide();
  // FeedBin must come before Hide for the bin to stay, and nothing here takes the flag back.
  if (_trashBinPanel && !_isBinFed) _trashBinPanel->Hide();
}

void ClothingDesignerInventoryUI::FeedBin() {
  _isBinFed = true;
  if (_trashBinAnimator) _trashBinAnimator->SetTrigger("Chump");
}
