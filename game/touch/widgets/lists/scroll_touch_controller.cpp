/*
 * Turns the touch events on its area into a state and a displacement in the list's own lengths,
 * and passes itself to the ScrollItemController at each step. A touch runs from OnTouchBegan
 * through OnTouchMoved to OnTouchEnded; the state fields are set before each call, because the
 * receiver reads them from this object.
 */
#include "game/touch/widgets/lists/scroll_touch_controller.h"

#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(ScrollTouchController, "Vantor.UI.Scrollers.ScrollTouchController") {
  type.Base<BaseTouchable>();
  type.Field("ScrollItemController", &ScrollTouchController::_scrollItemController);
  type.Field("AssignedCamera", &ScrollTouchController::_assignedCamera);
  type.Field("DraggingOutsideCancels", &ScrollTouchController::_draggingOutsideCancels);
  type.Field("HandleMutipleTouch", &ScrollTouchController::_handleMutipleTouch);
  type.Field("CancelPreviousTouches", &ScrollTouchController::_cancelPreviousTouches);
  type.Field("DragDeltaTolerance", &ScrollTouchController::_dragDeltaTolerance);
  type.Field("TouchFactor", &ScrollTouchController::_touchFactor);
}

void ScrollTouchController::OnStart() {
  // Without a list nothing is registered, and _touchComponent stays empty.
  if (!_scrollItemController) return;
  if (!_assignedCamera) _assignedCamera = CameraManager::Instance().GUICamera();
  _touchComponent = std::make_unique<TouchableComponent>(*this, false);
  // The handler is set up before it is registered, so no touch arrives under other settings.
  _touchComponent->GetTouchHandler().HandleMultipleTouch = _handleMutipleTouch;
  _touchComponent->GetTouchHandler().ShouldCancelPreviousTouches = _cancelPreviousTouches;
  _touchComponent->RegisterTouchComponent(_scrollItemController->TouchPriority());
}

void ScrollTouchController::CancelTouches() {
  if (_touchComponent) _touchComponent->GetTouchHandler().CancelAllTouches();
}

// Uses the depth of the area itself, so that the finger is projected onto the plane it lies in.
// Callers must have checked the list and the camera.
Vec3 ScrollTouchController::PointOf(const TouchEvent& event) const {
  const float depth = _assignedCamera->WorldToScreen(OwnObject().Position()).z;
  return _scrollItemController->ToList(_assignedCamera->ScreenToWorld({event.Position, depth}));
}

bool ScrollTouchController::OnTouchBegan(const TouchEvent& event) {
  if (!IsActive() || !IsActiveAndEnabled() || !_scrollItemController || !_assignedCamera) return false;
  _touchState = ScrollTouchStates::TouchStart;
  // Until the drag passes the tolerance, the touch does not count as a scroll.
  _touchSubState = ScrollTouchSubStates::TouchFail;
  _begin = PointOf(event);
  _displacement = {};
  return _scrollItemController->OnTouchStart(*this);
}

void ScrollTouchController::OnTouchMoved(const TouchEvent& event) {
  // Once outside, the touch stays so until it ends; later moves are not reported.
  if (!_scrollItemController || !_assignedCamera || _touchSubState == ScrollTouchSubStates::TouchOutside) return;
  // Measured from where the finger came down, not from the last event, so small errors do not add
  // up.
  const Vec3 way = PointOf(event) - _begin;
  _displacement = way * _touchFactor;
  if (_draggingOutsideCancels && !IsTouchInsideCollider(event)) {
    _touchSubState = ScrollTouchSubStates::TouchOutside;
  } else {
    const ListAxis axis = _scrollItemController->Way();
    const float tolerance = axis.IsVertical ? _dragDeltaTolerance.y : _dragDeltaTolerance.x;
    // The tolerance applies to the whole way, before _touchFactor: at 10, a way of 6 along and 9
    // across is about 10.8 long and scrolls.
    const bool isScroll = axis.Along(way) != 0 && glm::length(Vec2(way)) > tolerance;
    // A drag that has become a scroll stays one, even if the finger returns to within the
    // tolerance.
    if (!isScroll && _touchSubState != ScrollTouchSubStates::TouchScroll) return;
    _touchState = ScrollTouchStates::TouchMove;
    _touchSubState = ScrollTouchSubStates::TouchScroll;
  }
  _scrollItemController->OnTouchMoved(*this);
}

void ScrollTouchController::OnTouchEnded(const TouchEvent&) {
  _touchState = ScrollTouchStates::TouchEnd;
  // The sub-state is still that of the drag here, so receivers can tell a scroll from a touch that
  // never moved; both are reset afterwards.
  if (_scrollItemController) _scrollItemController->OnTouchEnded(*this);
  _touchState = ScrollTouchStates::TouchFail;
  _touchSubState = ScrollTouchSubStates::TouchFail;
}

// Only across the list: along it, a finger may go as far as it likes.
bool ScrollTouchController::IsTouchInsideCollider(const TouchEvent& event) const {
  const Ref<Collider> collider = GetComponent<Collider>();
  // Without a collider there is no outside.
  if (!collider) return true;
  const ListAxis axis = _scrollItemController->Way();
  const Bounds bounds = collider->WorldBounds();
  // Finger and bounds are compared in screen coordinates, so the bounds go through the camera
  // first.
  const float finger = axis.Across({event.Position, 0});
  return finger >= axis.Across(_assignedCamera->WorldToScreen(bounds.Min())) &&
         finger <= axis.Across(_assignedCamera->WorldToScreen(bounds.Max()));
}
