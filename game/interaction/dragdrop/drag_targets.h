#pragma once
// Where a held thing would be put: what its finger points at, past the thing itself and whatever it may look through.
//
//   std::array<RayHit, 15> hits;
//   if (const RayHit target = GetTargetHit(*event, held, hits)) ...
//
// Written once for the drag, the solvers and the dolls.
#include <span>

#include "input/pointer_event.h"
#include "physics/physics.h"

class Body;
class Collider;
class Camera;

struct HeldThing {
  Ref<Body> Rigidbody;
  Ref<Collider> Shape;
  LayerMask Layers;  // that may be met
  Triggers OnTriggers = Triggers::Skip;
};

// The camera that counts for a finger: over a tray it is still that of the stage.
Ref<Camera> DragCamera(const PointerEvent& event);

// Empty: there is none. `hits` gets all that lies under the finger, the nearest first.
RayHit GetTargetHit(const PointerEvent& event, const HeldThing& held, std::span<RayHit> hits);
RayHit GetTargetHit(const Camera& camera, Vec2 pointed, const HeldThing& held, std::span<RayHit> hits);

// Where the foot of a thing is that is held against that place. A door is so thin that what had been put half into it
// would be pushed out behind it.
Vec3 StandingBefore(const RayHit& place, const Collider& shape);

// On things that others may be held behind, as if these were not there.
class IRaycastBypass {
 public:
  virtual ~IRaycastBypass() = default;
  virtual bool ShouldAttemptBypass(const SceneObject& dragged) const = 0;
  virtual bool TestOverlapWithBypass() const = 0;  // not if they would stand in one another there
};
