/*
 * Shows a hand that either taps a cell of a tray or draws one onto the garment. Show picks the
 * hint by whether the target has a point, and the hint's HintStarting then calls PlaceTap or
 * PlaceDrag to put the hand in position. While a drag is shown, OnLateUpdate keeps its end on the
 * garment. CellAt needs _tray, which is set only between Show and Hide.
 */
#include "game/designer/widgets/hint_controller.h"

#include <algorithm>

#include "canvas/canvas_rect.h"
#include "game/designer/records.h"
#include "game/designer/widgets/tray.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(HintController, "Vantor.VIX.ClothingDesigner.HintController") {
  type.Base<Component>();
  type.Field("CarouselTapHint", &HintController::_carouselTapHint);
  type.Field("CarouselDragHint", &HintController::_carouselDragHint);
  type.Field("DragStart", &HintController::_dragStart);
  type.Field("DragEnd", &HintController::_dragEnd);
  type.Field("Held", &HintController::_held);
  type.Field("CharacterPreviewCamera", &HintController::_characterPreviewCamera);
}

void HintController::Show(ClothingDesignerTray& tray, Target target, bool isAtOnce) {
  Hide();
  // Tray and target are set before the hint is activated, since placing the hand reads both.
  _tray = tray;
  _target = std::move(target);
  const bool isDrawn = _target().has_value();
  const Ref<ITutorialHintHandle> hint = isDrawn ? _carouselDragHint : _carouselTapHint;
  hint->HintStarting.Add(this, isDrawn ? &HintController::PlaceDrag : &HintController::PlaceTap);
  hint->Activate(isAtOnce);
}

void HintController::Hide() {
  for (const Ref<ITutorialHintHandle>& hint : {_carouselTapHint, _carouselDragHint}) {
    if (!hint) continue;
    // Unsubscribing keeps a later Show from placing the hand twice.
    hint->HintStarting.RemoveAll(this);
    hint->Deactivate(true);
  }
  _tray = nullptr;
  _drawnTo.reset();
}

void HintController::PlaceTap() {
  // Infinity is clamped to the upper edge, so this is the highest cell in sight.
  if (const auto cell = CellAt(std::numeric_limits<float>::infinity()))
    _carouselTapHint->HintTransform()->SetPosition(cell->OwnObject().Position());
}

void HintController::PlaceDrag() {
  // Asked afresh at each start, as the point may have moved or gone since Show.
  _drawnTo = _target();
  if (!_drawnTo) return;
  const auto cell = CellAt(OnCanvas(*_drawnTo).y);  // so that the hand passes below the doll's face
  if (!cell) return;
  Hold(cell);
  _dragStart->SetPosition(cell->OwnObject().Position());
  // Sets the end now, so the hand does not set off towards an old one.
  OnLateUpdate();
}

// The camera may still fly to the garment.
void HintController::OnLateUpdate() {
  if (!_drawnTo) return;
  const Vec3 end = OnCanvas(*_drawnTo);
  // The start's depth is kept, so the path stays in one plane.
  _dragEnd->SetPosition({end.x, end.y, _dragStart->Position().z});
}

Vec3 HintController::OnCanvas(Vec3 garment) const {
  // The two cameras share only the screen, so the point goes from the garment's world to the
  // screen and from there to the canvas's world.
  const Vec3 seen = _characterPreviewCamera->WorldToScreen(garment);
  return CameraManager::Instance().GUICamera()->ScreenToWorld(seen);
}

void HintController::Hold(const ClothingDesignerCarousel::Cell& cell) {
  for (const Ref<SceneObject>& former : _held->Children()) DestroyLater(former);
  const Ref<SceneObject> picture = cell->OwnObject().Find("Picture");
  if (picture) CanvasRect::Of(Copy(*picture, {.Parent = _held})).SetAnchoredPosition({});
}

// The one in sight that is nearest to a height; no eraser. None: all are scrolled away.
ClothingDesignerCarousel::Cell HintController::CellAt(float height) const {
  static constexpr float Margin = 70;  // half a cell
  const std::array<Vec3, 4> corners = _tray->GetComponent<CanvasRect>()->Corners();
  const float low = corners[0].y + Margin, high = corners[1].y - Margin;
  // With corners at 0 and 600 the bounds are 70 and 530, so an infinite height becomes 530.
  height = std::clamp(height, low, high);
  ClothingDesignerCarousel::Cell nearest;
  float distance = Unlimited;
  for (const ClothingDesignerCarousel::Cell& cell : _tray->Carousel().Cells()) {
    const float place = cell->OwnObject().Position().y;
    // A later cell must be nearer by at least 1, so the first of a level row wins despite
    // rounding: at height 530, a cell at 500 is 30 away, and one at 500.4, being 29.6 away, does
    // not replace it.
    if (IsEmptyChoice(cell->ID()) || place < low || place > high || std::abs(place - height) > distance - 1) continue;
    distance = std::abs(place - height);
    nearest = cell;
  }
  return nearest;
}
