#include "game/designer/widgets/hint_controller.h"

#include <algorithm>

#include "canvas/canvas_rect.h"
#include "game/designer/records.h"
#include "game/designer/widgets/customization_tray.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(HintController, "Vantor.VIX.ClothingDesigner.HintController") {
  type.Base<Component>();
  type.Field("CarouselTapHint", &HintController::_carouselTapHint);
  type.Field("CarouselDragHint", &HintController::_carouselDragHint);
  type.Field("ConfirmHint", &HintController::_confirmHint);
  type.Field("DragStart", &HintController::_dragStart);
  type.Field("DragEnd", &HintController::_dragEnd);
  type.Field("CharacterPreviewCamera", &HintController::_characterPreviewCamera);
}

void HintController::Show(ClothingDesignerTray& tray, Target target) {
  Hide();
  _tray = tray;
  _target = std::move(target);
  if (std::ranges::find(_knownTrays, _tray) != _knownTrays.end()) return _confirmHint->Activate();
  tray.Carousel().CellClicked.Add(this, &HintController::OnChosen);
  if (const auto pulled = _tray.As<ClothingDesignerCustomizationTray>())
    pulled->Dragged.Add(this, &HintController::OnChosen);
  const bool isDrawn = _target().has_value();
  const Ref<ITutorialHintHandle> hint = isDrawn ? _carouselDragHint : _carouselTapHint;
  hint->HintStarting.Add(this, isDrawn ? &HintController::PlaceDrag : &HintController::PlaceTap);
  hint->Activate();
}

void HintController::Hide() {
  for (const Ref<ITutorialHintHandle>& hint : {_carouselTapHint, _carouselDragHint, _confirmHint}) {
    if (!hint) continue;
    hint->HintStarting.RemoveAll(this);
    hint->Deactivate(true);
  }
  if (!_tray) return;
  _tray->Carousel().CellClicked.RemoveAll(this);
  if (const auto pulled = _tray.As<ClothingDesignerCustomizationTray>()) pulled->Dragged.RemoveAll(this);
  _tray = nullptr;
}

void HintController::OnChosen() {
  _knownTrays.push_back(_tray);
  Hide();
  _confirmHint->Activate();
}

void HintController::PlaceTap() {
  _carouselTapHint->HintTransform()->SetPosition(CellAt(std::numeric_limits<float>::infinity()));
}

void HintController::PlaceDrag() {
  const std::optional<Vec3> place = _target();
  const Ref<Camera> screen = CameraManager::Instance().GUICamera();
  if (!place || !screen) return;
  const Vec3 end = screen->ScreenToWorld(_characterPreviewCamera->WorldToScreen(*place));
  _dragStart->SetPosition(CellAt(end.y));  // so that the hand passes below the doll's face
  _dragEnd->SetPosition({end.x, end.y, _dragStart->Position().z});
}

// The one in sight that is nearest to a height; no eraser.
Vec3 HintController::CellAt(float height) const {
  static constexpr float Margin = 70;  // half a cell
  const std::array<Vec3, 4> corners = _tray->GetComponent<CanvasRect>()->Corners();
  const float low = corners[0].y + Margin, high = corners[1].y - Margin;
  height = std::clamp(height, low, high);
  std::optional<Vec3> nearest;
  for (const ClothingDesignerCarousel::Cell& cell : _tray->Carousel().Cells()) {
    const Vec3 place = cell->OwnObject().Position();
    if (IsEmptyChoice(cell->ID()) || place.y < low || place.y > high) continue;
    if (!nearest || std::abs(place.y - height) < std::abs(nearest->y - height) - 1) nearest = place;
  }
  return nearest.value_or((corners[0] + corners[2]) / 2.0f);
}
