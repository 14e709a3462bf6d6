#pragma once
// A bone that turns as the mean of several things turns: a tail that follows the chest half way.
#include "animation/rig.h"
#include "game/characters/rig/limb_maths.h"

class MultiRotationConstraint : public RigConstraint {
 public:
  Ref<SceneObject> ConstrainedObject;
  std::vector<WeightedTransform> SourceObjects;
  Vec3 Offset;                // degrees, added last
  bool SnapRotation = false;  // fully there or not at all, whatever the weight
  RigConstraints::Axes ConstrainedAxes;
  bool MaintainOffset = false;  // to each source, as it is at rest

  bool IsValid() const override;
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(ConstrainedObject); }
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  std::vector<Quat> _offsets;
  float _rotationSnapThreshold = 0;
};
