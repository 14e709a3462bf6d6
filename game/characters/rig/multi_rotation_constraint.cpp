#include "game/characters/rig/multi_rotation_constraint.h"

#include <algorithm>

#include "animation/rig_maths.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(MultiRotationConstraint, "Vantor.Game.RigConstraints.Constraints.MultiRotationConstraint") {
  type.Base<RigConstraint>();
  type.Field("ConstrainedObject", &MultiRotationConstraint::ConstrainedObject);
  type.Field("SourceObjects", &MultiRotationConstraint::SourceObjects);
  type.Field("Offset", &MultiRotationConstraint::Offset);
  type.Field("SnapRotation", &MultiRotationConstraint::SnapRotation);
  type.Field("ConstrainedAxes", &MultiRotationConstraint::ConstrainedAxes);
  type.Field("MaintainOffset", &MultiRotationConstraint::MaintainOffset);
}

bool MultiRotationConstraint::IsValid() const {
  return ConstrainedObject && !SourceObjects.empty() &&
         std::all_of(SourceObjects.begin(), SourceObjects.end(),
                     [](const WeightedTransform& source) { return bool(source.Transform); });
}

void MultiRotationConstraint::Measure() {
  _rotationSnapThreshold = 0;
  _offsets.assign(SourceObjects.size(), Quat());
  if (!MaintainOffset) return;
  for (size_t i = 0; i < _offsets.size(); ++i)
    _offsets[i] = glm::conjugate(SourceObjects[i].Transform->Rotation()) * ConstrainedObject->Rotation();
}

void MultiRotationConstraint::Solve(float weight, float) {
  if (weight <= 0) _rotationSnapThreshold = 0;
  if (weight <= 0 || !ConstrainedObject) return;
  PoseMean mean;
  for (size_t i = 0; i < std::min(SourceObjects.size(), _offsets.size()); ++i)
    if (SourceObjects[i].Transform)
      mean.Add({}, SourceObjects[i].Transform->Rotation() * _offsets[i], SourceObjects[i].Weight);
  if (mean.Weight() <= 0) return;

  Quat wanted = RigConstraints::Blend(ConstrainedObject->Rotation(), mean.Rotation(), std::min(mean.Weight(), 1.0f));
  if (const Ref<SceneObject> parent = ConstrainedObject->Parent()) wanted = glm::conjugate(parent->Rotation()) * wanted;
  const Quat own = ConstrainedObject->LocalRotation();
  if (!ConstrainedAxes.AreAll()) wanted = FromAngles(ConstrainedAxes.Choose(ToAngles(wanted), ToAngles(own)));
  if (Offset != Vec3()) wanted = wanted * FromAngles(Offset);
  if (SnapRotation) weight = AnimationRuntimeUtils::GetSnapRotationWeight(weight, _rotationSnapThreshold);
  ConstrainedObject->SetLocalRotation(RigConstraints::Blend(own, wanted, weight));
}
