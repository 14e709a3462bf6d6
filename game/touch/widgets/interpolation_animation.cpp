#include "game/touch/widgets/interpolation_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/core/time/pause_manager.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(InterpolationEaseInOutType, "Vantor.Animations.Interpolation.InterpolationEaseInOutType") {
  type.Member("Linear", InterpolationEaseInOutType::Linear);
  type.Member("Quad", InterpolationEaseInOutType::Quad);
  type.Member("Expo", InterpolationEaseInOutType::Expo);
  type.Member("Cubique", InterpolationEaseInOutType::Cubique);
  type.Member("QuadEaseOut", InterpolationEaseInOutType::QuadEaseOut);
}
TYPE(InterpolationAnimation, "Vantor.Animations.Interpolation.InterpolationAnimation") { type.Base<Component>(); }

Ref<InterpolationAnimation> InterpolationAnimation::InterpolateObject(SceneObject& animated, const Pose& target,
                                                                      float duration, bool isLocal) {
  SceneObject& driver = SceneObject::Create(animated.Name() + "_interpolation", animated);
  InterpolationAnimation& animation = driver.AddComponent<InterpolationAnimation>();
  animation._animated = animated;
  animation._to = target;
  animation._duration = duration;
  animation._isLocal = isLocal;
  return animation;
}

float InterpolationAnimation::GetInterpolationRatio(float elapsed, float duration, InterpolationEaseInOutType ease) {
  if (duration <= 0) return 1;
  const float t = std::clamp(elapsed / duration, 0.0f, 1.0f);
  switch (ease) {
    case InterpolationEaseInOutType::Quad: return 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * t);
    case InterpolationEaseInOutType::Expo: return t * t;
    case InterpolationEaseInOutType::Cubique: return t * t * t;
    case InterpolationEaseInOutType::QuadEaseOut: return 2 * t - t * t;
    case InterpolationEaseInOutType::Linear: break;
  }
  return t;
}

void InterpolationAnimation::StartAnimation() {
  if (_isRunning || !_animated) return;
  _isRunning = true;
  _startFrame = Time::Frame();
  _from = _isLocal ? _animated->LocalPose() : _animated->WorldPose();
  _from.Scale = _animated->LocalScale();
  if (!IsActiveAndEnabled()) Arrive();
}

void InterpolationAnimation::StopAnimation(bool callsCompleted) {
  if (_isRunning) End(callsCompleted);
}

void InterpolationAnimation::OnUpdate() {
  if (!_isRunning || Time::Frame() == _startFrame) return;
  if (CanPause && !PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused()) return;
  _elapsed += UseUnscaledTime ? Time::RawDelta() : Time::Delta();
  if (_elapsed >= _duration) return Arrive();
  const float ratio = GetInterpolationRatio(_elapsed, _duration, EaseInOutType);
  ShowPose({glm::mix(_from.Position, _to.Position, ratio), glm::slerp(_from.Rotation, _to.Rotation, ratio),
            glm::mix(_from.Scale, _to.Scale, ratio)});
}

// Somebody waits for its end, and no frames reach it any more. What is being destroyed ends in silence.
void InterpolationAnimation::OnDisabled() {
  for (Ref<SceneObject> above = OwnObject(); above; above = above->Parent())
    if (!above->IsActiveItself()) return Arrive();
}

void InterpolationAnimation::Arrive() {
  if (!_isRunning || !_animated) return;
  ShowPose(_to);
  End(true);
}

void InterpolationAnimation::ShowPose(const Pose& pose) {
  if (_isLocal) return _animated->SetLocalPose(pose);
  _animated->SetPosition(pose.Position);
  _animated->SetRotation(pose.Rotation);
  _animated->SetLocalScale(pose.Scale);
}

void InterpolationAnimation::End(bool callsCompleted) {
  _isRunning = false;
  DestroyLater(OwnObject());
  if (callsCompleted) InterpolationCompleted(_animated);
}
