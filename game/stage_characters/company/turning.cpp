#include "game/stage_characters/company/turning.h"

#include <cmath>

float Turning::AngleTo(const Pose& doll, Vec3 point) {
  const Vec3 way = glm::conjugate(doll.Rotation) * (point - doll.Position);
  return way.x == 0 && way.z == 0 ? 0 : glm::degrees(std::atan2(-way.x, way.z));
}

bool Turning::AreSideBySide(Vec3 one, Vec3 other) { return std::abs(one.x - other.x) > std::abs(one.z - other.z); }
