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
TYPE(TransformableController, "Vantor.UI.Scrollers.Draggable.TransformableController") {
  type.Base<Component>();
  type.Field("Type", &TransformableController::Type);
  type.Field("MinScaleRatio", &TransformableController::MinScaleRatio).NonNegative();
  type.Field("MaxScaleRatio", &TransformableController::MaxScaleRatio).NonNegative();
  type.Field("TouchPriority", &TransformableController::_touchPriority);
  type.Field("SfxTouchBegin", &TransformableController::_sfxTouchBegin);
  type.Field("SfxTouchEnd", &TransformableController::_sfxTouchEnd);
  type.Field("Camera", &TransformableController::_camera);
}

namespace {
const TouchEvent* Find(int finger) {
  for (const TouchEvent& touch : TouchManager::Instance().Touches())
    if (touch.Finger == finger && touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled)
      return &touch;
  return nullptr;
}
const TouchEvent* FindOther(int finger) {
  for (const TouchEvent& touch : TouchManager::Instance().Touches())
    if (touch.Finger != finger && Find(touch.Finger)) return &touch;
  return nullptr;
}

float AngleOf(Vec2 way) { return glm::degrees(std::atan2(way.y, way.x)); }
void Play(const Handle<AudioClip>& clip) {
  if (clip) AudioManager::Instance().PlaySFX(clip);
}
}  // namespace

void TransformableController::OnWake() {
  if (!_camera && !CameraManager::IsInstanceNull()) _camera = CameraManager::Instance().GUICamera();
  _startingScale = OwnObject().LocalScale();
  _touchComponent = std::make_unique<TouchableComponent>(*this, true);
  _touchComponent->GetTouchHandler().HandleMultipleTouch = true;
  _touchComponent->RegisterTouchComponent(_touchPriority);
}

Vec2 TransformableController::PointOf(const TouchEvent& touch) const {
  const float depth = _camera->WorldToScreen(OwnObject().Position()).z;
  return Vec2(_camera->ScreenToWorld({touch.Position, depth}));
}

bool TransformableController::Hold(int finger) {
  const TouchEvent* touch = Find(finger);
  if (s_held || !_camera || !touch) return false;
  s_held = this;
  _firstFinger = finger;
  _secondFinger = -1;
  _offset = Vec2(OwnObject().Position()) - PointOf(*touch);
  Play(_sfxTouchBegin);
  TouchBegan(this);
  return true;
}

void TransformableController::LetGo() {
  if (!IsHeld()) return;
  s_held = nullptr;
  Play(_sfxTouchEnd);
  TouchEnded(this);
}

void TransformableController::Grip(Vec2 first, Vec2 second) {
  _initialDistance = glm::distance(first, second);
  _initialTheta = AngleOf(second - first);
  _initialScaleRatio = _scaleRatio;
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
    _secondFinger = -1;
    return;
  }
  const Vec2 second = PointOf(*secondTouch);
  if (std::exchange(_secondFinger, secondTouch->Finger) != secondTouch->Finger) Grip(first, second);
  if ((Type == TransformType::Scalable || Type == TransformType::All) && _initialDistance > 0) {
    const float wanted = glm::distance(first, second) / _initialDistance * _initialScaleRatio;
    _scaleRatio = std::min(std::max(wanted, MinScaleRatio), MaxScaleRatio);
    OwnObject().SetLocalScale(_startingScale * _scaleRatio);
  }
  if (Type == TransformType::Rotatable || Type == TransformType::All) {
    Vec3 angles = OwnObject().LocalAngles();
    angles.z = _initialRotation + AngleOf(second - first) - _initialTheta;
    OwnObject().SetLocalAngles(angles);
  }
}
