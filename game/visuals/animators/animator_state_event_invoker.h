#pragma once
// AnimatorStateEventInvoker: stands on a state, or a machine of states, and raises those of its moments that data
// names.
//
//   "behaviours": [{ "type": "AnimatorStateEventInvoker", "Flags": ["OnStateExit"],
//                    "StateExitedEvent": "ui/loading/Hidden" }]
//
// The event asset of a moment is invoked before its event.
#include "game/visuals/animators/animator_behaviour.h"

enum class StateMachineBehaviourFlags : int32_t {
  None = 0,
  OnStateEnter = 2,
  OnStateExit = 4,
  OnStateIK = 8,
  OnStateMove = 16,
  OnStateUpdate = 32,
  OnStateMachineEnter = 64,
  OnStateMachineExit = 128,
  OnStateTransitionInEnded = 256,     // nothing is mixed into the state any more
  OnStateTransitionOutStarted = 512,  // another one begins to follow it
};

class AnimatorStateEventInvoker : public AnimatorBehaviour {
  DESCRIBED;

 public:
  using Flags = StateMachineBehaviourFlags;
  AnimatorStateEvent StateEntered, StateExited, StateIK, StateMoved, StateTransitionInEnded, StateTransitionOutStarted,
      StateUpdated;
  AnimatorStateMachineEvent StateMachineEntered, StateMachineExited;

  void OnEntered(Animator& animator, const StateInfo& state, int layer) override;
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override;
  void OnExited(Animator& animator, const StateInfo& state, int layer) override;
  void OnMoved(Animator& animator, const StateInfo& state, int layer) override;
  void OnIK(Animator& animator, const StateInfo& state, int layer) override;
  void OnMachineEntered(Animator& animator, NameHash path) override;
  void OnMachineExited(Animator& animator, NameHash path) override;

 private:
  using StateAsset = Handle<ScriptableAnimatorStateEvent>;
  using MachineAsset = Handle<ScriptableAnimatorStateMachineEvent>;
  bool Has(Flags flag) const { return int32_t(_flags) & int32_t(flag); }
  template <class Asset, class Raised, class Arguments>
  void Raise(Flags flag, Asset AnimatorStateEventInvoker::*asset, Raised AnimatorStateEventInvoker::*event,
             const Arguments& arguments);
  void TestTransitionIn(const AnimatorStateEventArgs& arguments);
  void TestTransitionOut(const AnimatorStateEventArgs& arguments);

  Flags _flags = Flags::None;
  StateAsset _stateEnteredEvent, _stateExitedEvent, _stateIKEvent, _stateMovedEvent, _stateTransitionInEndedEvent,
      _stateTransitionOutStartedEvent, _stateUpdatedEvent;
  MachineAsset _stateMachineEnteredEvent, _stateMachineExitedEvent;
  bool _hasTransitionedIn = false, _isTransitioningOut = false;  // on this visit
};
