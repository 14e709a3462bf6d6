#include "game/interaction/placing/raycast_helper.h"

#include <array>

#include "game/interaction/placing/placement_lock_service.h"
#include "physics/collider.h"

namespace RaycastHelper {
RayHit RaycastExceptSelf(const SceneObject& self, Vec3 origin, Vec3 direction, QueryFilter filter, float distance) {
  std::array<RayHit, 20> buffer;
  for (const RayHit& hit : Physics::RaycastAll({origin, direction}, buffer, filter, distance))
    if (!hit.Hit->OwnObject().IsBelow(self) && !IsStillComing(hit.Hit->OwnObject())) return hit;
  return {};
}

Vec3 Down() {
  const float strength = glm::length(Physics::Gravity);
  return strength < 1e-5f ? Vec3() : Physics::Gravity / strength;
}
}  // namespace RaycastHelper
