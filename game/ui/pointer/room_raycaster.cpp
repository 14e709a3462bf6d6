/*
 * Cuts off what a physics raycast finds beyond a wall between two rooms. Raycast lets the base
 * class add its hits, then measures the same ray with ReachInRoom and removes those that lie
 * farther away.
 */
#include "game/ui/pointer/room_raycaster.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(RoomRaycaster, "Vantor.EventSystems.RoomRaycaster") { type.Base<PhysicsRaycaster>(); }

// Walls between rooms run into the depth; in the one behind there may be a door with somebody in it.
float ReachInRoom(const Ray& ray) {
  std::array<RayHit, 8> hits;
  for (const RayHit& wall : Physics::RaycastAll(ray, hits, {HouseLayers::Walls, Triggers::Skip})) {
    const Vec3 half = wall.Hit->WorldBounds().Extents;
    // Thinner along x than along z means that the wall runs into the depth: half extents of 0.1 by
    // 3 stop the finger, 3 by 0.1 let it through.
    if (half.x < half.z) return wall.Distance;
  }
  return Unlimited;
}

void RoomRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  // Hits already in the list come from elsewhere and must stay, so the erasing starts behind them.
  const auto others = ptrdiff_t(hits.size());
  PhysicsRaycaster::Raycast(event, hits);
  const Ref<Camera> camera = EventCamera();
  if (!camera || ptrdiff_t(hits.size()) == others) return;
  const float reach = ReachInRoom(camera->ScreenRay(event->Position));
  hits.erase(std::remove_if(hits.begin() + others, hits.end(), [&](const auto& hit) { return hit.Distance > reach; }),
             hits.end());
}
