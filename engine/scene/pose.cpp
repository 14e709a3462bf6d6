#include "scene/pose.h"

Vec3 DivideOr(Vec3 value, Vec3 by, Vec3 otherwise) {
  return {by.x != 0 ? value.x / by.x : otherwise.x, by.y != 0 ? value.y / by.y : otherwise.y,
          by.z != 0 ? value.z / by.z : otherwise.z};
}

Vec3 Pose::ToLocal(Vec3 point) const { return DivideOr(glm::conjugate(Rotation) * (point - Position), Scale, {}); }

Mat4 Pose::ToMatrix() const {
  const glm::mat3 turn = glm::mat3_cast(Rotation);
  return {Vec4(turn[0] * Scale.x, 0), Vec4(turn[1] * Scale.y, 0), Vec4(turn[2] * Scale.z, 0), Vec4(Position, 1)};
}
