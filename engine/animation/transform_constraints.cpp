/*
 * Lets single objects follow weighted sources. While enabled, a constraint is listed in
 * AnimationSteps; Run decides whether there is anything to follow, and Solve takes the mean of the
 * sources and blends the object's pose towards it by Weight, where more than 1 counts as 1.
 */
#include "animation/transform_constraints.h"

#include <algorithm>

#include "animation/animation_steps.h"
#include "animation/rig_maths.h"
#include "object/type.h"

TYPE(TransformConstraint, "Vantor.Engine.TransformConstraint") {
  type.Base<Component>();
  type.Field("Sources", &TransformConstraint::Sources);
  type.Field("Weight", &TransformConstraint::Weight);
  type.Field("Active", &TransformConstraint::Active);
}
TYPE(AimConstraint, "Vantor.Engine.AimConstraint") {
  type.Base<TransformConstraint>();
  type.Field("RotationOffset", &AimConstraint::RotationOffset);
}
TYPE(ParentConstraint, "Vantor.Engine.ParentConstraint") { type.Base<TransformConstraint>(); }

void TransformConstraint::OnEnabled() { AnimationSteps::Constraints.Add(*this); }
void TransformConstraint::OnDisabled() { AnimationSteps::Constraints.Remove(*this); }

void TransformConstraint::Run() {
  // Solve takes a mean, which needs at least one present source with a weight above 0.
  const bool hasSource = std::any_of(Sources.begin(), Sources.end(),
                                     [](const WeightedTransform& one) { return one.Transform && one.Weight > 0; });
  if (Active && Weight > 0 && hasSource) Solve();
}

void AimConstraint::Solve() {
  PoseMean mean;
  for (const WeightedTransform& source : Sources)
    if (source.Transform) mean.Add(source.Transform->Position(), {}, source.Weight);
  const Vec3 way = mean.Position() - OwnObject().Position();
  // A mean right at the object gives no direction, so the rotation stays as it is.
  if (Normalized(way) == Vec3()) return;
  const Quat goal = LookRotation(way) * FromAngles(RotationOffset);
  OwnObject().SetRotation(glm::slerp(OwnObject().Rotation(), goal, std::min(Weight, 1.0f)));
}

void ParentConstraint::OnWake() {
  const Pose& own = OwnObject().WorldPose();
  for (const WeightedTransform& source : Sources) {
    // A missing source gets an entry as well, so that offsets and sources keep the same index.
    Pose& offset = _offsets.emplace_back();
    if (!source.Transform) continue;
    const Pose& from = source.Transform->WorldPose();
    // For unscaled, unturned poses: an object at x = 1 with its source at 0 keeps an offset of 1,
    // and is carried to 6 when the source goes to 5.
    offset = {from.ToLocal(own.Position), glm::conjugate(from.Rotation) * own.Rotation, Vec3(1)};
  }
}

void ParentConstraint::Solve() {
  PoseMean mean;
  for (size_t i = 0; i < Sources.size(); ++i) {
    if (!Sources[i].Transform) continue;
    const Pose& source = Sources[i].Transform->WorldPose();
    // Sources added after waking have no offset of their own and use a default Pose.
    const Pose offset = i < _offsets.size() ? _offsets[i] : Pose();
    mean.Add(source.ToWorld(offset.Position), source.Rotation * offset.Rotation, Sources[i].Weight);
  }
  const Pose& own = OwnObject().WorldPose();
  const float share = std::min(Weight, 1.0f);
  OwnObject().SetWorldPose(
      {glm::mix(own.Position, mean.Position(), share), glm::slerp(own.Rotation, mean.Rotation(), share), own.Scale});
}
