#include "game/interaction/dragdrop/drag_targets.h"

#include "canvas/canvas_raycaster.h"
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
