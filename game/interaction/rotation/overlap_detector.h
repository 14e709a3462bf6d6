#pragma once
// Would these colliders, turned so about that point, stand in anything else?
#include <vector>

#include "physics/physics.h"

namespace OverlapDetector {
// Touching faces do not count, nor does what belongs to `ignored`.
bool IsOverlapping(const std::vector<Ref<Collider>>& colliders, Quat rotation, Vec3 pivot, Quat offset,
                   LayerMask layers, const SceneObject& ignored);
}  // namespace OverlapDetector
