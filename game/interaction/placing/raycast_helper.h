#pragma once
#include "physics/physics.h"

namespace RaycastHelper {
constexpr float MaxDistance = 10;
// The nearest hit that belongs neither to the object nor to anything below it, nor to what is still in the air.
RayHit RaycastExceptSelf(const SceneObject& self, Vec3 origin, Vec3 direction, QueryFilter filter,
                         float distance = MaxDistance);
Vec3 Down();  // along gravity
}  // namespace RaycastHelper
