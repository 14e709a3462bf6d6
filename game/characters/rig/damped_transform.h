#pragma once
// A bone that follows another as if it hung on it, and lags behind: ears and tails fly when a doll is whisked away.
// How far it lags does not depend on the frame rate.
#include "animation/rig.h"
#include "game/characters/rig/limb_maths.h"

class DampedTransform : public RigConstraint {
 public:
  Ref<SceneObject> ConstrainedObject, SourceObject;
  float DampPosition = 0.5f, DampRotation = 0.5f;  // 0 follows fastest, 1 stays behind
  bool MaintainAim = true;                         // it goes on pointing to its source as it does at rest
  bool MaintainLength = true;                      // and never gets further away from it
  bool MaintainAnimation = true;                   // what clips do to it comes on top
  Ref<SceneObject> ClampObject;                    // none, or it stays on one side of this
  RigConstraints::Axis ClampDirection = RigConstraints::Axis::Y;

  bool IsValid() const override { return ConstrainedObject && SourceObject; }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(ConstrainedObject); }
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  void Follow(const Pose& goal, const Pose& source, float step);

  Pose _atRest;  // in the source's space
  Vec3 _restPosition;
  Quat _restRotation;  // in its parent's
  Vec3 _aim;           // to the source, in its own space
  Pose _shown;         // as it stood in the last frame, without what clips do
  bool _isShown = false;
};
