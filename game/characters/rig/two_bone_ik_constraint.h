#pragma once
// An arm or a leg of three bones whose end reaches for the mean of its targets. It stops short of its full length; the
// end's turn snaps to the targets' or stays free. Where the targets' weights add up to less than 1, the rest is the
// limb's own pose.
#include "animation/rig.h"
#include "game/characters/rig/limb_maths.h"

class TwoBoneIKConstraint : public RigConstraint {
 public:
  Ref<SceneObject> Root, Mid, Tip;
  std::vector<WeightedTransform> Targets;
  Ref<SceneObject> Hint;  // where the middle points
  float TargetPositionWeight = 1, TargetRotationWeight = 1, HintWeight = 1;
  bool MaintainTargetPositionOffset = false, MaintainTargetRotationOffset = false;  // as they are at rest
  Ref<SceneObject> ClampReference;                                                  // none: the end may twist freely
  RigConstraints::Axis ReferenceForward = RigConstraints::Axis::X;
  float ClampMinLimit = -360, ClampMaxLimit = 360;
  float ClampTargetDistance = 0.8f;

  bool IsValid() const override;
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  Vec3 _positionOffset;
  Quat _rotationOffset;
  float _rotationSnapThreshold = 0;
};
