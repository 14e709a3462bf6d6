#pragma once
// CharacterAnimatorEvents: what the animations of dolls tell their states. All dolls share the events: compare the
// animator first.
//
//   { "type": "CharacterAnimatorEvents", "SoloIdleBreakComplete": "dolls/events/SoloIdleBreakComplete" }
//
// A state that waits for another moment adds its event here.
#include "game/visuals/animators/animator_behaviour.h"

class CharacterAnimatorEvents : public Asset {
  DESCRIBED;

 public:
  Handle<ScriptableAnimatorStateMachineEvent> SoloIdleBreakComplete, EatingComplete, EatingReactionComplete,
      PostHoverReactionComplete, VeganComplete;
  Handle<ScriptableAnimatorStateEvent> ConsumableReachMouth, VeganSwap;
  Handle<ScriptableAnimatorStateEvent> AnimatedToIdleHolding;  // from now on it just holds its toy
};
