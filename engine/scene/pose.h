#pragma once
#include "object/maths.h"

// Where something stands, how it is turned and how large it is. Scales multiply component by component down a tree,
// whatever the rotations between them.
struct Pose {
  Vec3 Position;
  Quat Rotation;
  Vec3 Scale{1, 1, 1};

  Vec3 ToWorld(Vec3 point) const { return Position + Rotation * (Scale * point); }
  Vec3 ToLocal(Vec3 point) const;  // 0 where the scale is
  Mat4 ToMatrix() const;
  Pose operator*(const Pose& child) const {
    return {ToWorld(child.Position), Rotation * child.Rotation, Scale * child.Scale};
  }
  bool operator==(const Pose&) const = default;

  // Finite, and with a rotation of length 1.
  bool IsSound() const {
    const Vec3 sum = Position + Scale;
    const float nothing = (sum.x + sum.y + sum.z) * 0;  // unless one of them is infinite or no number
    const float squaredLength = glm::dot(Rotation, Rotation);
    return nothing == 0 && squaredLength > 1 - 1e-6f && squaredLength < 1 + 1e-6f;
  }
};

// Component by component; what cannot be divided by 0 comes from `otherwise`.
Vec3 DivideOr(Vec3 value, Vec3 by, Vec3 otherwise);
