/*
 * Carries an object, and a camera's size with it, to a target over some seconds by mixing two
 * views in each frame. The caller makes the animation, sets its easing and handlers, and only then
 * starts it. The first step reads where the object stands, and the steps after it mix from there
 * by the eased share of the time gone by. Arriving and stopping both lead to End, which destroys
 * the driving child, so an animation serves for one run.
 */
#include "game/touch/widgets/interpolation_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/core/time/pause_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(InterpolationEaseInOutType, "Vantor.Animations.Interpolation.InterpolationEaseInOutType") {
  type.Member("Linear", InterpolationEaseInOutType::Linear);
  type.Member("Quad", InterpolationEaseInOutType::Quad);
  type.Member("Expo", InterpolationEaseInOutType::Expo);
  type.Member("Cubique", InterpolationEaseInOutType::Cubique);
  type.Member("QuadEaseOut", InterpolationEaseInOutType::QuadEaseOut);
}
TYPE(InterpolationAnimation, "Vantor.Animations.Interpolation.InterpolationAnimation") { type.Base<Component>(); }

Ref<InterpolationAnimation> InterpolationAnimation::Make(SceneObject& animated, const Pose& target, float duration,
                                                         bool isLocal) {
  SceneObject& driver = SceneObject::Create(animated.Name() + "_interpolation", animated);
  InterpolationAnimation& animation = driver.AddComponent<InterpolationAnimation>();
  animation._animated = animated;
  animation._to.Pose = target;
  animation._duration = duration;
  animation._isLocal = isLocal;
  return animation;
}

Ref<InterpolationAnimation> InterpolationAnimation::InterpolateObject(SceneObject& animated, const Pose& target,
                                                                      float duration, bool isLocal) {
  return Make(animated, target, duration, isLocal);
}

Ref<InterpolationAnimation> InterpolationAnimation::InterpolateCamera(Camera& animated, const Pose& target,
                                                                      float newSize, float duration, bool isLocal) {
  const Ref<InterpolationAnimation> animation = Make(animated.OwnObject(), target, duration, isLocal);
  animation->_camera = animated;
  animation->_to.OrthographicSize = animation->_to.FieldOfView = newSize;
  return animation;
}

float InterpolationAnimation::GetInterpolationRatio(float elapsed, float duration, InterpolationEaseInOutType ease) {
  // No duration counts as arrived, which also keeps the division below from a zero.
  if (duration <= 0) return 1;
  const float t = std::clamp(elapsed / duration, 0.0f, 1.0f);
  // At a quarter of the time Linear gives 0.25, Quad about 0.146, Expo 0.0625, Cubique about 0.016
  // and QuadEaseOut 0.4375.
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
  // OnUpdate skips this frame, so that time which passed before the start is not counted.
  _startFrame = Time::Frame();
  // Completion is then told from within this very call, so handlers must have been added before
  // it.
  if (!IsActiveAndEnabled()) Arrive();
}

void InterpolationAnimation::StopAnimation(bool callsCompleted) {
  if (_isRunning) End(callsCompleted);
}

bool InterpolationAnimation::IsHeld() const {
  return _isPaused || (CanPause && !PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused());
}

void InterpolationAnimation::OnUpdate() {
  if (!_isRunning || Time::Frame() == _startFrame || IsHeld()) return;
  if (!_from) _from = Now();
  _elapsed += UseUnscaledTime ? Time::RawDelta() : Time::Delta();
  // The target itself is shown at the end, not a mix that is nearly there. An object already in
  // place does not wait out the duration; without a camera the sizes are 0 on both sides and only
  // the poses decide.
  if (_elapsed >= _duration || *_from == _to) return Arrive();
  const float ratio = GetInterpolationRatio(_elapsed, _duration, EaseInOutType);
  const Pose &from = _from->Pose, &to = _to.Pose;
  Show({{glm::mix(from.Position, to.Position, ratio), glm::slerp(from.Rotation, to.Rotation, ratio),
         glm::mix(from.Scale, to.Scale, ratio)},
        glm::mix(_from->OrthographicSize, _to.OrthographicSize, ratio),
        glm::mix(_from->FieldOfView, _to.FieldOfView, ratio)});
}

// Somebody waits for its end, and no frames reach it any more. What is being destroyed ends in silence.
void InterpolationAnimation::OnDisabled() {
  // Goes from the driving child up to the root. If none of them is switched off, the call has
  // another cause, and nobody is told.
  for (Ref<SceneObject> above = OwnObject(); above; above = above->Parent())
    if (!above->IsActiveItself()) return Arrive();
}

void InterpolationAnimation::Arrive() {
  if (!_isRunning || !_animated) return;
  Show(_to);
  End(true);
}

InterpolationAnimation::View InterpolationAnimation::Now() const {
  View now{_isLocal ? _animated->LocalPose() : _animated->WorldPose()};
  // Show sets the scale as a local one in either case, so it has to be read as one, also for a run
  // in the world.
  now.Pose.Scale = _animated->LocalScale();
  if (_camera) now.OrthographicSize = _camera->OrthographicSize, now.FieldOfView = _camera->FieldOfView;
  return now;
}

void InterpolationAnimation::Show(const View& view) {
  if (_camera) _camera->OrthographicSize = view.OrthographicSize, _camera->FieldOfView = view.FieldOfView;
  if (_isLocal) return _animated->SetLocalPose(view.Pose);
  _animated->SetPosition(view.Pose.Position);
  _animated->SetRotation(view.Pose.Rotation);
  _animated->SetLocalScale(view.Pose.Scale);
}

void InterpolationAnimation::End(bool callsCompleted) {
  // Cleared first, so that a handler calling StopAnimation, or OnDisabled when the child is
  // destroyed, does not complete it a second time.
  _isRunning = false;
  DestroyLater(OwnObject());
  if (callsCompleted) InterpolationCompleted(_animated);
}
