#pragma once
// Where each layer of an animator is, to bring it back there, also with another controller whose states have the same
// paths.
//
//   AnimatorStateSnapshotStack before(animator);
//   before.RecordState();
//   animator.SetController(witch);
//   before.RestoreState();
#include <vector>

#include "animation/animator.h"

class AnimatorStateSnapshot {
 public:
  void Record(const Animator& animator);
  void Restore(Animator& animator) const;  // in its next step

 private:
  std::vector<StateInfo> _states;
};

class AnimatorStateSnapshotStack {
 public:
  explicit AnimatorStateSnapshotStack(Animator& animator) : _animator(animator) {}
  void RecordState();
  void RestoreState();  // the latest; nothing if there is none

 private:
  Ref<Animator> _animator;
  std::vector<AnimatorStateSnapshot> _snapshots;
};

// The weight of one layer, as data.
struct AnimatorLayerSettings {
  int Index = 0;
  float Weight = 0;
  void Apply(Animator& animator) const { animator.SetLayerWeight(Index, Weight); }
};
