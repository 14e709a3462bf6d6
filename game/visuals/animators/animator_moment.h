#pragma once
// AnimatorMoment: tells when a state is at a certain moment of its clip: the foot is down, the knife meets the board.
//
//   "behaviours": [{ "type": "AnimatorMoment", "ID": "Step", "NormalizedTime": 0.4, "Event": "sounds/Step" }]
//
// Once in each loop, or in every second one, or once a visit. A frame can step over a moment at the very end of a loop:
// use the end of the state or machine for "complete".
#include "game/visuals/animators/animator_behaviour.h"
#include "game/visuals/animators/animator_parameter.h"

class Authoring;

class AnimatorMoment : public AnimatorBehaviour {
  DESCRIBED;

 public:
  AnimatorStateEvent Triggered;  // after the event asset

  void OnEntered(Animator& animator, const StateInfo& state, int layer) override;
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override;

 protected:
  void OnLooped(const AnimatorStateEventArgs& arguments) override;
  virtual void OnTriggered(const AnimatorStateEventArgs& arguments) { Triggered(*this, arguments); }

 private:
  void Author(Authoring& authoring);
  Handle<ScriptableAnimatorStateEvent> _event;
  bool _isOneShot = false;
  int32_t _iterationInterval = 1;
  float _normalizedTime = 0;
  // Only while this float is in the range; the upper end is outside.
  AnimatorParameter _parameterName;
  float _parameterMinValue = 0, _parameterMaxValue = 0;
  bool _hasTriggered = false, _hasTriggeredForIteration = false;
};
