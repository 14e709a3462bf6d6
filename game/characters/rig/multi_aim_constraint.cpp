#include "game/characters/rig/multi_aim_constraint.h"

#include <algorithm>
#include <cmath>

#include "animation/rig_maths.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(MultiAimConstraint::WorldUpType, "Vantor.Game.RigConstraints.Constraints.MultiAimConstraint.WorldUpType") {
  type.Member("None", MultiAimConstraint::WorldUpType::None);
  type.Member("SceneUp", MultiAimConstraint::WorldUpType::SceneUp);
  type.Member("ObjectUp", MultiAimConstraint::WorldUpType::ObjectUp);
  type.Member("ObjectRotationUp", MultiAimConstraint::WorldUpType::ObjectRotationUp);
  type.Member("Vector", MultiAimConstraint::WorldUpType::Vector);
}
TYPE(MultiAimConstraint, "Vantor.Game.RigConstraints.Constraints.MultiAimConstraint") {
  type.Base<RigConstraint>();
  type.Field("ConstrainedObject", &MultiAimConstraint::ConstrainedObject);
  type.Field("SourceObjects", &MultiAimConstraint::SourceObjects);
  type.Field("Offset", &MultiAimConstraint::Offset);
  type.Field("MinLimit", &MultiAimConstraint::MinLimit);
  type.Field("MaxLimit", &MultiAimConstraint::MaxLimit);
  type.Field("SnapRotation", &MultiAimConstraint::SnapRotation);
  type.Field("AimAxis", &MultiAimConstraint::AimAxis);
  type.Field("UpAxis", &MultiAimConstraint::UpAxis);
  type.Field("WorldUpType", &MultiAimConstraint::UpType);
  type.Field("WorldUpObject", &MultiAimConstraint::WorldUpObject);
  type.Field("WorldUpAxis", &MultiAimConstraint::WorldUpAxis);
  type.Field("MaintainOffset", &MultiAimConstraint::MaintainOffset);
  type.Field("ConstrainedAxes", &MultiAimConstraint::ConstrainedAxes);
}

namespace {
constexpr float NoDirection = 1e-5f;  // squared metres: a source in the bone's own place

// Across the direction, as near to `up` as possible.
Vec3 UpAcross(Vec3 up, Vec3 direction) {
  return Normalized(glm::cross(Normalized(glm::cross(up, direction)), direction));
}
}  // namespace

bool MultiAimConstraint::IsValid() const {
  return ConstrainedObject && !SourceObjects.empty() &&
         std::all_of(SourceObjects.begin(), SourceObjects.end(),
                     [](const WeightedTransform& source) { return bool(source.Transform); });
}

void MultiAimConstraint::Measure() {
  _rotationSnapThreshold = 0;
  _startingAngles = ConstrainedObject->LocalAngles();
  _offsets.assign(SourceObjects.size(), Quat());
  if (!MaintainOffset) return;
  const Vec3 aim = ConstrainedObject->Rotation() * RigConstraints::Direction(AimAxis);
  const Ref<SceneObject> parent = ConstrainedObject->Parent();
  const Quat intoParent = parent ? glm::conjugate(parent->Rotation()) : Quat();
  for (size_t i = 0; i < _offsets.size(); ++i)
    _offsets[i] = TurnBetween(intoParent * (SourceObjects[i].Transform->Position() - ConstrainedObject->Position()),
                              intoParent * aim);
}

Vec3 MultiAimConstraint::ComputeWorldUpVector() const {
  switch (UpType) {
    case WorldUpType::None: return {};
    case WorldUpType::ObjectUp:
      return Normalized((WorldUpObject ? WorldUpObject->Position() : Vec3()) - ConstrainedObject->Position());
    case WorldUpType::ObjectRotationUp:
      return (WorldUpObject ? WorldUpObject->Rotation() : Quat()) * RigConstraints::Direction(WorldUpAxis);
    case WorldUpType::Vector: return RigConstraints::Direction(WorldUpAxis);
    case WorldUpType::SceneUp: break;
  }
  return {0, 1, 0};
}

// Everything in the space of the bone's parent.
Quat MultiAimConstraint::TurnTowards(Vec3 direction, Quat own, Quat intoParent) const {
  Vec3 aim = own * RigConstraints::Direction(AimAxis);
  Vec3 axis = Normalized(glm::cross(aim, direction));
  Vec3 goal = direction;
  if (!ConstrainedAxes.AreAll()) {
    axis = Normalized(ConstrainedAxes.Choose(axis, {}));
    aim -= axis * glm::dot(aim, axis);
    goal -= axis * glm::dot(goal, axis);
    if (axis == Vec3()) goal = aim;  // it may not turn that way, and only keeps upright
  }
  const float cosine = glm::dot(Normalized(aim), Normalized(goal));
  const Quat turn = AxisAngle(axis, glm::degrees(std::acos(std::clamp(cosine, -1.0f, 1.0f))));
  const Vec3 up = ConstrainedAxes.Choose(RigConstraints::Direction(UpAxis), {});
  if (UpType == WorldUpType::None || up == Vec3()) return turn;
  return TurnBetween(UpAcross(turn * own * up, goal), UpAcross(intoParent * ComputeWorldUpVector(), goal)) * turn;
}

Quat MultiAimConstraint::WithinLimits(Quat wanted, Quat own) const {
  const Vec3 angles = ToAngles(wanted);
  Vec3 limited;
  for (int axis = 0; axis < 3; ++axis) {
    const float way = std::remainder(angles[axis] - _startingAngles[axis], 360.0f);
    limited[axis] = _startingAngles[axis] + std::min(std::max(way, MinLimit[axis]), MaxLimit[axis]);
  }
  return FromAngles(ConstrainedAxes.Choose(limited, ToAngles(own)));
}

void MultiAimConstraint::Solve(float weight, float) {
  if (weight <= 0) _rotationSnapThreshold = 0;
  if (weight <= 0 || !ConstrainedObject) return;
  const Quat own = ConstrainedObject->LocalRotation();
  const Ref<SceneObject> parent = ConstrainedObject->Parent();
  const Quat intoParent = parent ? glm::conjugate(parent->Rotation()) : Quat();
  PoseMean turns;
  for (size_t i = 0; i < std::min(SourceObjects.size(), _offsets.size()); ++i) {
    if (!SourceObjects[i].Transform) continue;
    const Vec3 direction = intoParent * (SourceObjects[i].Transform->Position() - ConstrainedObject->Position());
    if (glm::dot(direction, direction) < NoDirection) continue;
    turns.Add({}, _offsets[i] * TurnTowards(direction, own, intoParent), SourceObjects[i].Weight);
  }
  if (turns.Weight() <= 0) return;
  const Quat turn = RigConstraints::Blend({}, turns.Rotation(), std::min(turns.Weight(), 1.0f));
  Quat wanted = WithinLimits(turn * own, own);
  if (Offset != Vec3()) wanted = wanted * FromAngles(Offset);
  if (SnapRotation) weight = AnimationRuntimeUtils::GetSnapRotationWeight(weight, _rotationSnapThreshold);
  ConstrainedObject->SetLocalRotation(RigConstraints::Blend(own, wanted, weight));
}
