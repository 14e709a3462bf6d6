/*
 * Records the current state of each layer and later plays it from the time it had reached. The
 * stack restores its latest record first and then drops it.
 */
#include "game/visuals/animators/animator_state_snapshot.h"

#include <algorithm>

#include "object/type.h"

TYPE(AnimatorLayerSettings, "Vantor.Animations.AnimatorLayerSettings") {
  type.Field("Index", &AnimatorLayerSettings::Index).NonNegative();
  type.Field("Weight", &AnimatorLayerSettings::Weight);
}

void AnimatorStateSnapshot::Record(const Animator& animator) {
  _states.clear();
  for (int layer = 0; layer < animator.LayerCount(); ++layer) _states.push_back(animator.CurrentState(layer));
}

void AnimatorStateSnapshot::Restore(Animator& animator) const {
  // The controller may have changed in between: with 3 layers recorded and 2 present, only layers
  // 0 and 1 are restored.
  const int layers = std::min(animator.LayerCount(), int(_states.size()));
  for (int layer = 0; layer < layers; ++layer) {
    const StateInfo& state = _states[size_t(layer)];
    // A layer that was in no state is left as it is.
    if (state) animator.Play(state.Path, layer, float(state.Time));
  }
}

void AnimatorStateSnapshotStack::RecordState() {
  if (_animator) _snapshots.emplace_back().Record(*_animator);
}

void AnimatorStateSnapshotStack::RestoreState() {
  if (_snapshots.empty() || !_animator) return;
  _snapshots.back().Restore(*_animator);
  _snapshots.pop_back();
}
