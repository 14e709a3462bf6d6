#pragma once
// What the dolls' own constraints are worked out with: numbers in, numbers out. Places and turns are in the world.
#include <optional>

#include "scene/pose.h"

namespace RigConstraints {
enum class Axis { X, X_NEG, Y, Y_NEG, Z, Z_NEG };
Vec3 Direction(Axis axis);

// Which angles a constraint may change.
struct Axes {
  bool X = true, Y = true, Z = true;
  bool AreAll() const { return X && Y && Z; }
  Vec3 Choose(Vec3 where, Vec3 elsewhere) const;
};

// The straight blend of two rotations, the shorter way.
Quat Blend(Quat from, Quat to, float ratio);
}  // namespace RigConstraints

// Turns from one rotation to another without passing a limit of twist, measured against a reference.
namespace TwistLimitedSlerp {
struct Limits {
  Quat Reference;
  RigConstraints::Axis Forward = RigConstraints::Axis::X;  // of the reference: twist turns about it
  float MinLimit = -360, MaxLimit = 360;
};
Quat Slerp(Quat from, Quat to, float ratio, const Limits& limits);
}  // namespace TwistLimitedSlerp

namespace AnimationRuntimeUtils {
// In radians, opposite the first of three sides.
float TriangleAngle(float aLen, float aLen1, float aLen2);

// A turn that fades in snaps fully on, one that fades out snaps off: 1 while the weight holds or rises, else 0. The
// threshold remembers the last weight, with the answer as its sign; 0 forgets it.
float GetSnapRotationWeight(float rotationWeight, float& rotationSnapThreshold);

struct Limb {
  Pose Root, Mid, Tip;
};
struct LimbGoal {
  Vec3 Position;
  Quat Rotation;
  float PositionWeight = 1, RotationWeight = 1;
  float ClampTargetDistance = 0.8f;  // part of the limb's length: it never locks straight
  std::optional<Vec3> Hint;          // where the middle points
  float HintWeight = 1;
  std::optional<TwistLimitedSlerp::Limits> Twist;  // of the tip
};
// Bends the limb so that its tip comes to the goal. One with a bone of no length stays as it is.
void SolveTwoBoneIK(Limb& limb, const LimbGoal& goal);
}  // namespace AnimationRuntimeUtils
