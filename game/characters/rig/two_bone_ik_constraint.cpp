#include "game/characters/rig/two_bone_ik_constraint.h"

#include <algorithm>

#include "animation/rig_maths.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(TwoBoneIKConstraint, "Vantor.Game.RigConstraints.Constraints.TwoBoneIKConstraint") {
  type.Base<RigConstraint>();
  type.Field("Root", &TwoBoneIKConstraint::Root);
  type.Field("Mid", &TwoBoneIKConstraint::Mid);
  type.Field("Tip", &TwoBoneIKConstraint::Tip);
  type.Field("Targets", &TwoBoneIKConstraint::Targets);
  type.Field("Hint", &TwoBoneIKConstraint::Hint);
  type.Field("TargetPositionWeight", &TwoBoneIKConstraint::TargetPositionWeight);
  type.Field("TargetRotationWeight", &TwoBoneIKConstraint::TargetRotationWeight);
  type.Field("HintWeight", &TwoBoneIKConstraint::HintWeight);
  type.Field("MaintainTargetPositionOffset", &TwoBoneIKConstraint::MaintainTargetPositionOffset);
  type.Field("MaintainTargetRotationOffset", &TwoBoneIKConstraint::MaintainTargetRotationOffset);
  type.Field("ClampReference", &TwoBoneIKConstraint::ClampReference);
  type.Field("ReferenceForward", &TwoBoneIKConstraint::ReferenceForward);
  type.Field("ClampMinLimit", &TwoBoneIKConstraint::ClampMinLimit);
  type.Field("ClampMaxLimit", &TwoBoneIKConstraint::ClampMaxLimit);
  type.Field("ClampTargetDistance", &TwoBoneIKConstraint::ClampTargetDistance);
}

namespace {
PoseMean MeanOfTargets(const std::vector<WeightedTransform>& targets) {
  PoseMean mean;
  for (const WeightedTransform& target : targets)
    if (target.Transform) mean.Add(target.Transform->Position(), target.Transform->Rotation(), target.Weight);
  return mean;
}
}  // namespace

bool TwoBoneIKConstraint::IsValid() const {
  return Root && Mid && Tip && !Targets.empty() && Tip != Mid && Tip->IsBelow(*Mid) && Mid != Root &&
         Mid->IsBelow(*Root);
}

void TwoBoneIKConstraint::CollectBones(std::vector<Ref<SceneObject>>& bones) const {
  bones.insert(bones.end(), {Root, Mid, Tip});
}

void TwoBoneIKConstraint::Measure() {
  _positionOffset = {};
  _rotationOffset = {};
  _rotationSnapThreshold = 0;
  const PoseMean targets = MeanOfTargets(Targets);
  if (targets.Weight() <= 0) return;
  if (MaintainTargetPositionOffset) _positionOffset = Tip->Position() - targets.Position();
  if (MaintainTargetRotationOffset) _rotationOffset = glm::conjugate(targets.Rotation()) * Tip->Rotation();
}

void TwoBoneIKConstraint::Solve(float weight, float) {
  const PoseMean targets = MeanOfTargets(Targets);
  const float share = weight * std::min(targets.Weight(), 1.0f);
  if (share <= 0) _rotationSnapThreshold = 0;
  if (share <= 0 || !Root || !Mid || !Tip) return;

  AnimationRuntimeUtils::Limb limb{Root->WorldPose(), Mid->WorldPose(), Tip->WorldPose()};
  AnimationRuntimeUtils::LimbGoal goal{.Position = targets.Position() + _positionOffset,
                                       .Rotation = targets.Rotation() * _rotationOffset,
                                       .PositionWeight = share * TargetPositionWeight,
                                       .RotationWeight = AnimationRuntimeUtils::GetSnapRotationWeight(
                                           share * TargetRotationWeight, _rotationSnapThreshold),
                                       .ClampTargetDistance = ClampTargetDistance,
                                       .HintWeight = weight * HintWeight};
  if (Hint) goal.Hint = Hint->Position();
  if (ClampReference) goal.Twist = {ClampReference->Rotation(), ReferenceForward, ClampMinLimit, ClampMaxLimit};
  AnimationRuntimeUtils::SolveTwoBoneIK(limb, goal);
  Root->SetRotation(limb.Root.Rotation);
  Mid->SetRotation(limb.Mid.Rotation);
  Tip->SetRotation(limb.Tip.Rotation);
}
