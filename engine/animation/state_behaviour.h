#pragma once
// StateBehaviour: what the game does at the states of an animator.
//
// Authored on a state, or on a machine of states, with described fields. Each animator has objects of its own. Calls
// come after all animators have advanced, in the order in which things happened; while one runs, the animator's current
// and next state read as they stood at that point.
#include "animation/animator.h"

class StateBehaviour : public Object {
 public:
  virtual void OnWake() {}
  virtual void OnDestroyed() {}

  // On a state. It is entered when a transition into it begins, exited when the one out of it has ended, and updated in
  // each step between: also once more before it is exited, and as soon as the transition into it has ended.
  virtual void OnEntered(Animator& animator, const StateInfo& state, int layer) {}
  virtual void OnUpdated(Animator& animator, const StateInfo& state, int layer) {}
  virtual void OnExited(Animator& animator, const StateInfo& state, int layer) {}
  // After those of all animators, for states that play. Rigs follow in the same frame.
  virtual void OnMoved(Animator& animator, const StateInfo& state, int layer) {}
  virtual void OnIK(Animator& animator, const StateInfo& state, int layer) {}

  // On a machine: before the first state inside is entered, and after the last is exited, however it is left.
  virtual void OnMachineEntered(Animator& animator, NameHash path) {}
  virtual void OnMachineExited(Animator& animator, NameHash path) {}
};
