#pragma once
// CharacterAnimatorEvents: what the animations of dolls tell their states. All dolls share the events: compare the
// animator first.
//
//   { "type": "CharacterAnimatorEvents", "SoloIdleBreakComplete": "dolls/events/SoloIdleBreakComplete" }
#include "game/visuals/animators/animator_behaviour.h"

class CharacterAnimatorEvents : public Asset {
  DESCRIBED;

 public:
  // A whole machine has ended, whichever of its states it played.
  Handle<ScriptableAnimatorStateMachineEvent> EatingComplete, EatingReactionComplete, GreetingComplete, OneShotComplete,
      PostHoverReactionComplete, ReactionComplete, SoloIdleBreakComplete, TopicReactionComplete, VeganComplete;
  // A moment of one state.
  Handle<ScriptableAnimatorStateEvent> ClothingDesignerPayoffComplete, ClothingReactionComplete, ConsumableReachMouth,
      DropStartComplete, ListenReactionStarted, StartRightHandIK, StopRightHandIK, TalkingComplete, VeganSwap;
  Handle<ScriptableAnimatorStateEvent> AnimatedToIdleHolding;  // from now on it just holds its toy
};
