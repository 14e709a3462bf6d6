#pragma once
// A bone that points at the mean of several things: a head that looks up. Its turn keeps to chosen axes and to limits
// on both sides of its rest pose.
#include "animation/rig.h"
#include "game/characters/rig/limb_maths.h"

class MultiAimConstraint : public RigConstraint {
 public:
  enum class WorldUpType { None, SceneUp, ObjectUp, ObjectRotationUp, Vector };

  Ref<SceneObject> ConstrainedObject;
  std::vector<WeightedTransform> SourceObjects;
  Vec3 Offset;                                               // degrees, added last
  Vec3 MinLimit{-180, -180, -180}, MaxLimit{180, 180, 180};  // degrees from its rest pose, a number for each axis
  bool SnapRotation = false;                                 // fully there or not at all, whatever the weight
  RigConstraints::Axis AimAxis = RigConstraints::Axis::Z, UpAxis = RigConstraints::Axis::Y;  // of the bone
  WorldUpType UpType = WorldUpType::None;  // what UpAxis is kept towards
  Ref<SceneObject> WorldUpObject;
  RigConstraints::Axis WorldUpAxis = RigConstraints::Axis::Y;
  bool MaintainOffset = false;  // between where it points at rest and its sources
  RigConstraints::Axes ConstrainedAxes;

  bool IsValid() const override;
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(ConstrainedObject); }
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  Vec3 ComputeWorldUpVector() const;
  Quat TurnTowards(Vec3 direction, Quat own, Quat intoParent) const;
  Quat WithinLimits(Quat wanted, Quat own) const;

  std::vector<Quat> _offsets;
  Vec3 _startingAngles;
  float _rotationSnapThreshold = 0;
};
