/*
 * Scrolls an object along one axis behind a window, comparing two stretches of the world: the
 * window, from this object's collider, and the content, from the collider of the scrolled object.
 * Dragging, gliding and growth of the content all end in MoveWithDelta, which keeps the content
 * within its limits and stops a glide that reaches them. The touch callbacks measure the finger's
 * way and speed, and OnUpdate goes on with that speed after release. OnUpdate also clips the
 * content anew when its length or the window has changed.
 */
#include "game/touch/widgets/scrollable_view.h"

#include <algorithm>
#include <cmath>

#include "game/touch/widgets/ui_button.h"
#include "game/visuals/cameras/camera_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(ScrollableView, "Vantor.UI.Components.ScrollableView") {
  type.Base<Subject>();
  type.Field("ScrollingObject", &ScrollableView::_scrollingObject);
  type.Field("IsVertical", &ScrollableView::_isVertical);
  type.Field("IsClipBoxToScreen", &ScrollableView::_isClipBoxToScreen);
  type.Field("ParentRoot", &ScrollableView::_parentRoot);
  type.Field("ButtonsToCancelOnMove", &ScrollableView::_buttonsToCancelOnMove);
  type.Field("TouchPriority", &ScrollableView::_touchPriority);
  type.Field("HandleMultiTouches", &ScrollableView::_handleMultiTouches);
  type.Field("Camera", &ScrollableView::_camera);
}

namespace {
constexpr float MaxSpeed = 300, GlidesFrom = 50, Brakes = 400;  // units a second, and a second squared
constexpr float ScrollsFrom = 10;                               // units of the finger
}  // namespace

void ScrollableView::OnStart() {
  if (!_camera && !CameraManager::IsInstanceNull()) _camera = CameraManager::Instance().GUICamera();
  _touchableComponent = std::make_unique<TouchableComponent>(*this, false);
  _touchableComponent->GetTouchHandler().HandleMultipleTouch = _handleMultiTouches;
  _touchableComponent->RegisterTouchComponent(_touchPriority);
  const Stretch content = StretchOf(_scrollingObject);
  // Puts the beginning of the content at that of the window, wherever it was authored.
  if (content.Length() > 0) MoveWithDelta(Window().Begin - content.Begin);
}

ScrollableView::Stretch ScrollableView::StretchOf(const Ref<SceneObject>& object) const {
  const Ref<Collider> collider = object ? object->GetComponent<Collider>() : nullptr;
  if (!collider) return {};
  const Bounds bounds = collider->WorldBounds();
  const ListAxis axis{_isVertical};
  const float middle = axis.Along(bounds.Center), half = axis.SizeAlong(bounds.Extents);
  return {middle - half, middle + half};
}

// With clipping to the screen, the part of the collider that the camera sees: for one from -600 to
// 600 and a view 512 to either side of 0, it is -512 to 512. The view is centred on _parentRoot if
// there is one, else on the camera.
ScrollableView::Stretch ScrollableView::Window() const {
  const Stretch own = StretchOf(OwnObject());
  if (!_isClipBoxToScreen || !_camera) return own;
  const float half = _camera->OrthographicSize * (_isVertical ? 1 : _camera->Aspect());
  const SceneObject& root = _parentRoot ? *_parentRoot : _camera->OwnObject();
  const float middle = ListAxis{_isVertical}.Along(root.Position());
  return {std::max(own.Begin, middle - half), std::min(own.End, middle + half)};
}

// What is shorter than the window stands at its beginning.
void ScrollableView::MoveWithDelta(float delta) {
  if (!_scrollingObject) return;
  const Stretch window = Window(), content = StretchOf(_scrollingObject);
  // For a window from 0 to 100 and content from 0 to 250 the way may be -150 to 0. Content from 20
  // to 60 gives -20 for both limits and so always goes to the beginning; without the outer min the
  // lower limit would be 40, above the upper one, which std::clamp does not allow.
  const float lowest = std::min(window.End - content.End, window.Begin - content.Begin);
  const float way = std::clamp(delta, lowest, window.Begin - content.Begin);
  _scrollingObject->SetPosition(_scrollingObject->Position() + ListAxis{_isVertical}.At(way, 0, 0));
  // The way was cut short, so an end is reached and a glide has nowhere left to go.
  if (way != delta) _speed = 0;
  Moved();
  NotifyObservers(TouchPhase::Moved);
}

float ScrollableView::FingerAt(const TouchEvent& event) const {
  const float depth = _camera->WorldToScreen(OwnObject().Position()).z;
  return ListAxis{_isVertical}.Along(_camera->ScreenToWorld({event.Position, depth}));
}

bool ScrollableView::OnTouchBegan(const TouchEvent& event) {
  // Before any check, so that a finger stops a glide even if the touch is then refused.
  _speed = 0;
  _isDragging = false;
  if (!IsActiveAndEnabled() || !_camera) return false;
  _lastFinger = FingerAt(event);
  NotifyObservers(TouchPhase::Began);
  // Content that fits has nothing to scroll, and the touch is not taken.
  return StretchOf(_scrollingObject).Length() > Window().Length();
}

void ScrollableView::OnTouchMoved(const TouchEvent& event) {
  const float finger = FingerAt(event), way = finger - _lastFinger;
  const auto seconds = float(Time::ExactNow() - _lastTime);
  // Returns without moving _lastFinger on, so that small steps add up: after 4 and then 7 more
  // units the way is 11, and dragging begins.
  if (!_isDragging && std::abs(way) <= ScrollsFrom) return;
  _lastFinger = finger;
  _lastTime = Time::ExactNow();
  // The event that begins the drag only cancels buttons. The content follows from the next one on,
  // and so does not jump by the units spent on the threshold.
  if (std::exchange(_isDragging, true)) {
    // Two events at the same instant give no speed, and the last one stays.
    if (seconds > 0) _speed = std::clamp(way / seconds, -MaxSpeed, MaxSpeed);
    return MoveWithDelta(way);
  }
  std::vector<Ref<UIButton>> pressed = _buttonsToCancelOnMove;
  if (_scrollingObject)
    for (const Ref<UIButton>& button : _scrollingObject->GetAllBelow<UIButton>()) pressed.push_back(button);
  for (const Ref<UIButton>& button : pressed)  // whoever hears of one may end another
    if (button && button->IsEnabled()) button->CancelButton();
}

void ScrollableView::OnTouchEnded(const TouchEvent&) {
  if (std::abs(_speed) <= GlidesFrom) _speed = 0;
  _isDragging = false;
  NotifyObservers(TouchPhase::Ended);
}

void ScrollableView::OnUpdate() {
  if (!_isDragging && _speed != 0) {
    // No more than the speed itself, so braking ends at exactly 0 and does not turn back. From 300
    // a glide lasts about three quarters of a second.
    const float brake = std::min(std::abs(_speed), Brakes * Time::Delta());
    _speed -= std::copysign(brake, _speed);
    MoveWithDelta(_speed * Time::Delta());
  }
  const Stretch window = Window(), content = StretchOf(_scrollingObject);
  // Lengths are compared, not places, since scrolling alone shifts both ends. The tolerance
  // absorbs rounding in the bounds.
  const bool hasGrown = std::abs(content.Length() - _content.Length()) > 1e-3f, hasMoved = window != _window;
  _content = content;
  if (!_scrollingObject || (!hasGrown && !hasMoved)) return;
  _window = window;
  // A way of 0 still passes the limits: content that has become shorter is pulled back into place
  // before it is clipped.
  if (hasGrown) MoveWithDelta(0);
  _clipping.Apply(*_scrollingObject, {_isVertical}, window.Begin, window.End);
}
