#include "game/interaction/dragdrop/drag_targets.h"

#include <algorithm>
#include <array>

#include "canvas/canvas_raycaster.h"
#include "game/core/house_layers.h"
#include "game/scene/registry/registry_service.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "render/camera.h"

Ref<Camera> DragCamera(const PointerEvent& event) {
  if (event.Hit.Source && !event.Hit.Source.As<CanvasRaycaster>()) return event.Hit.Source->EventCamera();
  if (const Ref<Camera> camera = RoomCamera()) return camera;
  return event.HitCamera();
}

namespace {
bool IsOwn(const RayHit& hit, const HeldThing& held) {
  return hit.Hit->AttachedBody() == held.Rigidbody || hit.Hit->OwnObject().IsBelow(held.Rigidbody->OwnObject());
}

// Would it stand in the thing that it was to be put behind?
bool WouldOverlap(const RayHit& place, const Collider& other, const Collider& shape) {
  Bounds bounds = shape.WorldBounds();
  bounds.Center = StandingBefore(place, shape) + Vec3(0, bounds.Extents.y, 0);
  return bounds.Overlaps(other.WorldBounds());
}

// A bypass counts for what lies directly behind it only.
RayHit Choose(std::span<const RayHit> hits, const HeldThing& held, const IRaycastBypass* bypass,
              const Collider* bypassed) {
  while (!hits.empty() && (!hits[0] || hits[0].Distance <= 0 || IsOwn(hits[0], held))) {
    hits = hits.subspan(1);
    bypass = nullptr;
  }
  if (hits.empty()) return {};
  const RayHit& hit = hits[0];
  const auto next = hit.Hit->GetComponent<IRaycastBypass>();
  if (hits.size() > 1 && next && held.Shape && next->ShouldAttemptBypass(held.Shape->OwnObject()))
    if (const RayHit behind = Choose(hits.subspan(1), held, next.Get(), hit.Hit.Get())) return behind;
  if (bypass && bypass->TestOverlapWithBypass() && held.Shape && WouldOverlap(hit, *bypassed, *held.Shape)) return {};
  return hit;
}
}  // namespace

RayHit GetTargetHit(const PointerEvent& event, const HeldThing& held, std::span<RayHit> hits) {
  const Ref<Camera> camera = DragCamera(event);
  return camera ? GetTargetHit(*camera, event.Position, held, hits) : RayHit();
}

RayHit GetTargetHit(const Camera& camera, Vec2 pointed, const HeldThing& held, std::span<RayHit> hits) {
  if (!held.Rigidbody) return {};
  const Ray ray = camera.ScreenRay(pointed);
  const auto found = Physics::RaycastAll(ray, hits, {.Layers = held.Layers, .OnTriggers = held.OnTriggers});
  return Choose(found, held, nullptr, nullptr);
}

Vec3 StandingBefore(const RayHit& place, const Collider& shape) {
  const Vec3 reach = shape.WorldBounds().Extents + Physics::ContactOffset;
  return place.Point + place.Normal * Vec3(reach.x, 0, reach.z);
}

namespace {
// Back to the side of where it was to stand, also if the wall's front edge is nearer: behind that lies the next room.
Vec3 OutOfWall(const Bounds& thing, Vec3 place, const Bounds& wall) {
  const int across = wall.Extents.x < wall.Extents.z ? 0 : 2;
  const float side = place[across] < wall.Center[across] ? -1 : 1;
  Vec3 move;
  move[across] = wall.Center[across] + side * (thing.Extents[across] + wall.Extents[across]) - thing.Center[across];
  return move;
}
}  // namespace

// A cupboard beside a wall pushes nothing through that: what finds no room between them is held before the cupboard.
Vec3 ComputePenetration(Vec3 position, const Collider& shape, LayerMask layers) {
  constexpr float Touching = 1e-4f;  // the table on which it stands is not in its way
  const Bounds own = shape.WorldBounds();
  const Vec3 middle = position + own.Center - shape.OwnObject().Position();
  std::array<Ref<Collider>, 64> buffer;
  const auto around = Physics::OverlapSphere({position, glm::length(own.Extents) * 2}, buffer,
                                             {.Layers = layers, .OnTriggers = Triggers::Skip});
  Vec3 total;
  const auto leave = [&](LayerMask met, const auto& findWay) {
    for (const Ref<Collider>& other : around) {
      if (other->AttachedBody() == shape.AttachedBody() || !met.Has(other->OwnObject().Layer())) continue;
      const auto move = Separation(shape, position + total, shape.OwnObject().Rotation(), *other);
      if (move && move->Distance > Touching) total += findWay(other->WorldBounds(), move->Direction * move->Distance);
    }
  };
  const auto there = [&] { return Bounds{middle + total, own.Extents}; };
  leave(HouseLayers::Terrain | HouseLayers::Things, [](const Bounds&, Vec3 least) { return least; });
  const Vec3 besideThings = total;
  leave(HouseLayers::Walls, [&](const Bounds& wall, Vec3) { return OutOfWall(there(), position, wall); });
  if (total != besideThings)
    leave(HouseLayers::Things, [&](const Bounds& thing, Vec3) { return Vec3(0, 0, thing.Min().z - there().Max().z); });
  return total;
}
