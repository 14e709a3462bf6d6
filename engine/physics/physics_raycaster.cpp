/*
 * Turns the position of a pointer into a ray of the event camera and reports the colliders on it
 * as pointer hits, nearest first. Raycast asks EventCamera anew each time, so a change of Eye or
 * of the main camera counts at once.
 */
#include "physics/physics_raycaster.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(Triggers, "Vantor.Engine.Triggers") {
  type.Member("Find", Triggers::Find);
  type.Member("Skip", Triggers::Skip);
}
TYPE(PhysicsRaycaster, "Vantor.Engine.PhysicsRaycaster") {
  type.Base<Component>();
  type.Field("Eye", &PhysicsRaycaster::Eye);
  type.Field("Layers", &PhysicsRaycaster::Layers);
  type.Field("OnTriggers", &PhysicsRaycaster::OnTriggers);
  type.Field("MaxRayIntersections", &PhysicsRaycaster::MaxRayIntersections);
}

Ref<Camera> PhysicsRaycaster::EventCamera() const {
  if (Eye) return Eye;
  const Ref<Camera> beside = GetComponent<Camera>();
  return beside ? beside : Camera::Main();
}

bool PhysicsRaycaster::CanSee() const {
  const Ref<Camera> camera = EventCamera();
  return camera && camera->IsActiveAndEnabled();
}

void PhysicsRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  const Ref<Camera> camera = EventCamera();
  // A pointer outside the camera's part of the screen finds nothing.
  if (!camera || !camera->PixelRect().Contains(event->Position)) return;
  constexpr uint32_t Room = 32;
  // At least 32 places, else the next power of two: 40 asks for 64. The inner max turns zero and
  // negative settings into 1 before they become unsigned.
  _found.resize(std::max(Room, std::bit_ceil(uint32_t(std::max(MaxRayIntersections, 1)))));
  for (const RayHit& met : Physics::RaycastAll(camera->ScreenRay(event->Position), _found, {Layers, OnTriggers})) {
    PointerHit& hit = hits.emplace_back();
    hit.Object = met.Hit->OwnObject();
    hit.Source = this;
    hit.Distance = met.Distance;
    // The lowest possible order sorts these hits behind those of any canvas.
    hit.SortOrder = std::numeric_limits<int>::min();
    hit.CameraDepth = camera->Depth;
    hit.Point = met.Point;
    hit.Normal = met.Normal;
    hit.Screen = event->Position;
  }
}
