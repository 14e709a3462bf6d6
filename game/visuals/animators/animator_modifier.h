#pragma once
// AnimatorModifier: base of what changes an animator's own parameters at chosen moments of a state.
//
//   "behaviours": [{ "type": "FloatParameterRandomizer", "Flags": ["OnStateEnter"], "Parameter": "IdleSpeed",
//                    "MinValue": 0.9, "MaxValue": 1.1 }]
#include "game/visuals/animators/animator_state_event_invoker.h"

class AnimatorModifier : public AnimatorBehaviour {
  DESCRIBED;

 public:
  virtual void Apply(Animator& animator) = 0;

  void OnEntered(Animator& animator, const StateInfo& state, int layer) override;
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override;
  void OnExited(Animator& animator, const StateInfo&, int) override { At(Flags::OnStateExit, animator); }
  void OnMoved(Animator& animator, const StateInfo&, int) override { At(Flags::OnStateMove, animator); }
  void OnIK(Animator& animator, const StateInfo&, int) override { At(Flags::OnStateIK, animator); }
  void OnMachineEntered(Animator& animator, NameHash) override { At(Flags::OnStateMachineEnter, animator); }
  void OnMachineExited(Animator& animator, NameHash) override { At(Flags::OnStateMachineExit, animator); }

 private:
  using Flags = StateMachineBehaviourFlags;
  void At(Flags moment, Animator& animator) {
    if (int32_t(_flags) & int32_t(moment)) Apply(animator);
  }
  Flags _flags = Flags::None;  // those of transitions count for nothing
};
