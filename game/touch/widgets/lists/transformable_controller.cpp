/*
 * Lets fingers drag, scale and turn the object by polling, not by events: the touch callbacks only
 * take hold, let go and pass news on, while OnUpdate reads the current touches and sets position,
 * scale and rotation. The static s_held, shared by all instances, names the one that has hold, and
 * nearly every method first asks whether that is itself. OnTouchBegan remembers the first finger
 * and its offset. OnUpdate then looks for a second finger and calls Grip when a new one appears,
 * so that scale and angle are measured from that moment. However a hold ends, it goes through
 * LetGo.
 */
#include "game/touch/widgets/lists/transformable_controller.h"

#include <algorithm>
#include <cmath>

#include "game/audio_video/manager/audio_manager.h"
#include "game/touch/touch_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(TransformableController::TransformType, "Vantor.UI.Scrollers.Draggable.TransformType") {
  type.Member("Draggable", TransformableController::TransformType::Draggable);
  type.Member("Rotatable", TransformableController::TransformType::Rotatable);
  type.Member("Scalable", TransformableController::TransformType::Scalable);
  type.Member("All", TransformableController::TransformType::All);
  type.Member("None", TransformableController::TransformType::None);
}
TYPE(TransformableTouchStates, "Vantor.UI.Scrollers.Draggable.TransformableTouchStates") {
  type.Member("TouchStart", TransformableTouchStates::TouchStart);
  type.Member("TouchMove", TransformableTouchStates::TouchMove);
  type.Member("TouchEnd", TransformableTouchStates::TouchEnd);
  type.Member("TouchFail", TransformableTouchStates::TouchFail);
}
TYPE(TransformableController, "Vantor.UI.Scrollers.Draggable.TransformableController") {
  type.Base<Subject>();
  type.Field("Type", &TransformableController::Type);
  type.Field("MinScaleRatio", &TransformableController::MinScaleRatio).NonNegative();
  type.Field("MaxScaleRatio", &TransformableController::MaxScaleRatio).NonNegative();
  type.Field("TouchPriority", &TransformableController::TouchPriority);
  type.Field("SwallowsTouches", &TransformableController::SwallowsTouches);
  type.Field("HandleMultipleTouch", &TransformableController::HandleMultipleTouch);
  type.Field("SfxTouchBegin", &TransformableController::SfxTouchBegin);
  type.Field("SfxTouchEnd", &TransformableController::SfxTouchEnd);
  type.Field("UseLocalScaleAtStart", &TransformableController::_useLocalScaleAtStart);
  type.Field("UseLossyScale", &TransformableController::_useLossyScale);
  type.Event("TouchBegan", &TransformableController::TouchBegan);
  type.Event("TouchEnded", &TransformableController::TouchEnded);
  type.Field("Camera", &TransformableController::_camera);
}

namespace {
// The result points into the manager's own list, so use it within the frame and do not store it. A
// finger that has just ended counts as gone, though it is still listed.
const TouchEvent* Find(int finger) {
  for (const TouchEvent& touch : TouchManager::Instance().Touches())
    if (touch.Finger == finger && touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled)
      return &touch;
  return nullptr;
}
// The first other finger in the list that is still down; Find is asked again to leave out those
// that have ended.
const TouchEvent* FindOther(int finger) {
  for (const TouchEvent& touch : TouchManager::Instance().Touches())
    if (touch.Finger != finger && Find(touch.Finger)) return &touch;
  return nullptr;
}

// In degrees from -180 to 180: a way of (0, 1) gives 90, one of (-1, 0) gives 180.
float AngleOf(Vec2 way) { return glm::degrees(std::atan2(way.y, way.x)); }
void Play(const Handle<AudioClip>& clip) {
  if (clip) AudioManager::Instance().PlaySFX(clip);
}
}  // namespace

void TransformableController::OnWake() {
  if (!_camera && !CameraManager::IsInstanceNull()) _camera = CameraManager::Instance().GUICamera();
  // Taken once. CurrentScaleRatio and both limits are relative to it, so they do not drift from
  // one grip to the next.
  if (_useLocalScaleAtStart) _startingScale = _useLossyScale ? OwnObject().Scale() : OwnObject().LocalScale();
  _touchComponent = std::make_unique<TouchableComponent>(*this, true);
  UpdateTouchHandlerProperties();
}

void TransformableController::UpdateTouchHandlerProperties() {
  if (!_touchComponent) return;
  _touchComponent->GetTouchHandler().SwallowsTouches = SwallowsTouches;
  _touchComponent->GetTouchHandler().HandleMultipleTouch = HandleMultipleTouch;
  _touchComponent->RegisterTouchComponent(TouchPriority);
}

// ScreenToWorld needs a depth, and the object's own puts the point in the plane where it lies. It
// needs a camera, which OnTouchBegan makes sure of before it takes hold.
Vec2 TransformableController::PointOf(const TouchEvent& touch) const {
  const float depth = _camera->WorldToScreen(OwnObject().Position()).z;
  return Vec2(_camera->ScreenToWorld({touch.Position, depth}));
}

bool TransformableController::OnTouchBegan(const TouchEvent& event) {
  if (!IsActiveAndEnabled() || s_held || !_camera) return false;
  s_held = this;
  _firstFinger = event.Finger;
  _secondFinger = -1;
  // Keeps the object from jumping under the finger: at (100, 50), touched at (90, 40), the offset
  // is (10, 10), and a finger at (200, 40) later puts it at (210, 50).
  _offset = Vec2(OwnObject().Position()) - PointOf(event);
  const bool isTaken = !DraggableObject || DraggableObject->OnTouchBegan(event);
  if (!isTaken) s_held = nullptr;
  Play(SfxTouchBegin);
  TouchBegan(this);
  NotifyObservers(TransformableTouchStates::TouchStart);
  return isTaken;
}

void TransformableController::OnTouchMoved(const TouchEvent& event) {
  if (!IsHeld()) return;
  if (DraggableObject) DraggableObject->OnTouchMoved(event);
  NotifyObservers(TransformableTouchStates::TouchMove);
}

void TransformableController::OnTouchEnded(const TouchEvent& event) {
  if (!IsHeld()) return;
  if (DraggableObject) DraggableObject->OnTouchEnded(event);
  LetGo();
}

// Reached from the end of a touch, from OnUpdate and from being disabled. Hold is given up before
// anyone is told, so listeners find IsHeld false and a second call does nothing.
void TransformableController::LetGo() {
  if (!IsHeld()) return;
  s_held = nullptr;
  Play(SfxTouchEnd);
  TouchEnded(this);
  NotifyObservers(TransformableTouchStates::TouchEnd);
}

void TransformableController::Grip(Vec2 first, Vec2 second) {
  _initialDistance = glm::distance(first, second);
  _initialTheta = AngleOf(second - first);
  // Others may have changed its size since.
  const float size = _useLossyScale ? OwnObject().Scale().x : OwnObject().LocalScale().x;
  // A starting size of 0 has no ratio, and 1 stands in for it. Otherwise a size of 3 that started
  // at 2 gives 1.5.
  _initialScaleRatio = _startingScale.x != 0 ? size / _startingScale.x : 1;
  _initialRotation = OwnObject().LocalAngles().z;
}

void TransformableController::OnUpdate() {
  if (!IsHeld()) return;
  const TouchEvent* firstTouch = Find(_firstFinger);
  if (!firstTouch) return LetGo();
  const Vec2 first = PointOf(*firstTouch);
  if (Type == TransformType::Draggable || Type == TransformType::All)
    OwnObject().SetPosition({first + _offset, OwnObject().Position().z});

  const TouchEvent* secondTouch = Find(_secondFinger);
  if (!secondTouch) secondTouch = FindOther(_firstFinger);
  if (!secondTouch) {
    // Forgotten, so that the next second finger, even with the same number, grips afresh instead
    // of going on from old distances.
    _secondFinger = -1;
    return;
  }
  const Vec2 second = PointOf(*secondTouch);
  // Grip comes before scaling and turning: in the frame a finger joins, distance and angle equal
  // their initial values, and nothing jumps.
  if (std::exchange(_secondFinger, secondTouch->Finger) != secondTouch->Finger) Grip(first, second);
  if ((Type == TransformType::Scalable || Type == TransformType::All) && _initialDistance > 0) {
    // With 100 units between the fingers at a ratio of 1.5, spreading them to 120 wants 1.8; 160
    // wants 2.4, which a maximum of 2 cuts to 2.
    const float wanted = glm::distance(first, second) / _initialDistance * _initialScaleRatio;
    _scaleRatio = std::min(std::max(wanted, MinScaleRatio), MaxScaleRatio);
    const Vec3 scale = _startingScale * _scaleRatio;
    _useLossyScale ? OwnObject().SetScale(scale) : OwnObject().SetLocalScale(scale);
  }
  if (Type == TransformType::Rotatable || Type == TransformType::All) {
    Vec3 angles = OwnObject().LocalAngles();
    // Gripped at 30 degrees with the object at 10, fingers now at 75 turn it to 55. Where the
    // angle jumps from 180 to -180 the sum differs by a full turn, which looks the same.
    angles.z = _initialRotation + AngleOf(second - first) - _initialTheta;
    OwnObject().SetLocalAngles(angles);
  }
}
