/*
 * Raises an event when a state's clip passes a set point, at most once in each loop. OnUpdated
 * makes the test, and two flags remember what has been raised: OnEntered clears both, OnLooped
 * only the one for the loop. The event asset is invoked first, then OnTriggered.
 */
#include "game/visuals/animators/animator_moment.h"

#include <algorithm>

#include "authored/authoring.h"
#include "object/type.h"

TYPE(AnimatorMoment, "Vantor.Animations.Behaviours.AnimatorMoment") {
  type.Base<AnimatorBehaviour>();
  type.Field("Event", &AnimatorMoment::_event);
  type.Field("IsOneShot", &AnimatorMoment::_isOneShot);
  type.Field("IterationInterval", &AnimatorMoment::_iterationInterval);
  type.Field("NormalizedTime", &AnimatorMoment::_normalizedTime);
  type.Field("ParameterName", &AnimatorMoment::_parameterName);
  type.Field("ParameterMinValue", &AnimatorMoment::_parameterMinValue);
  type.Field("ParameterMaxValue", &AnimatorMoment::_parameterMaxValue);
  type.Authoring(&AnimatorMoment::Author);
}

// The interval is a divisor in OnUpdated, so it must not be 0. The time is compared with the part
// of a loop that has passed, hence 0 to 1.
void AnimatorMoment::Author(Authoring&) {
  _iterationInterval = std::max(_iterationInterval, 1);
  _normalizedTime = std::clamp(_normalizedTime, 0.0f, 1.0f);
}

void AnimatorMoment::OnEntered(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnEntered(animator, state, layer);
  _hasTriggered = _hasTriggeredForIteration = false;
}

// _hasTriggered stays set, which is what holds a one-shot back until the state is entered again.
void AnimatorMoment::OnLooped(const AnimatorStateEventArgs& arguments) {
  AnimatorBehaviour::OnLooped(arguments);
  _hasTriggeredForIteration = false;
}

void AnimatorMoment::OnUpdated(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnUpdated(animator, state, layer);
  if (!_parameterName.Name().empty()) {
    const float value = animator.GetFloat(_parameterName);
    // No flag is set here, so the moment can still come later in the same loop, once the value is
    // in range.
    if (value < _parameterMinValue || value >= _parameterMaxValue) return;
  }
  // With a time of 0.4, state.Time 2.45 and Iteration() 2, the loop is at 0.45 and the moment has
  // passed. An interval of 2 lets iterations 0, 2 and 4 through.
  if (_hasTriggeredForIteration || _normalizedTime > state.Time - Iteration() ||
      Iteration() % _iterationInterval != 0 || (_isOneShot && _hasTriggered))
    return;
  // Set before anything is called, so a listener that leads back here does not raise the same
  // moment twice.
  _hasTriggered = _hasTriggeredForIteration = true;
  const AnimatorStateEventArgs arguments{animator, layer, state};
  if (_event) _event->Invoke(arguments);
  OnTriggered(arguments);
}
