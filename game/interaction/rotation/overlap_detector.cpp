#include "game/interaction/rotation/overlap_detector.h"

#include <algorithm>
#include <array>

#include "physics/collider.h"

bool OverlapDetector::IsOverlapping(const std::vector<Ref<Collider>>& colliders, Quat rotation, Vec3 pivot, Quat offset,
                                    LayerMask layers, const SceneObject& ignored) {
  constexpr float MarginOfError = 0.0025f;
  for (const Ref<Collider>& collider : colliders) {
    if (!collider) continue;
    const Bounds bounds = collider->WorldBounds();
    const auto box = collider.As<BoxCollider>();
    const Vec3 half = glm::max((box ? box->Size() / 2.0f : bounds.Extents) - MarginOfError, Vec3());
    std::array<Ref<Collider>, 30> buffer;
    const auto found =
        Physics::OverlapBox({pivot + offset * (bounds.Center - pivot), half, rotation}, buffer, {.Layers = layers});
    const auto isInTheWay = [&](const Ref<Collider>& other) {
      const SceneObject &own = collider->OwnObject(), &its = other->OwnObject();
      return !its.IsBelow(own) && !own.IsBelow(its) && !its.IsBelow(ignored) &&
             std::find(colliders.begin(), colliders.end(), other) == colliders.end();
    };
    if (std::any_of(found.begin(), found.end(), isInTheWay)) return true;
  }
  return false;
}
