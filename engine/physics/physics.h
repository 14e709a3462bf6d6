#pragma once
// Where things are: what lies under a ray, in a box, beside a prop. Nothing here is thrown or falls.
//
//   if (RayHit hit = Physics::Raycast({position, {0, -1, 0}}, {LayerMask::Of(3)})) mug.SetPosition(hit.Point);
//
//   std::array<RayHit, 8> buffer;                       // queries allocate nothing
//   for (const RayHit& hit : Physics::RaycastAll(ray, buffer, {.OnTriggers = Triggers::Skip})) ...
//
// Every answer counts with all that was moved, scaled or switched before the call. Directions may have any length;
// distances are metres; a direction that is zero or not finite finds nothing.
#include <functional>
#include <span>

#include "object/maths.h"
#include "scene/scene_object.h"

class Collider;
class Collider2D;

enum class Triggers { Find, Skip };

struct QueryFilter {
  LayerMask Layers = LayerMask::AllBut(2);
  Triggers OnTriggers = Triggers::Find;
  // Asked before a collider is looked at closely; asks no query itself. Null: all.
  const std::function<bool(const Collider&)>* Only = nullptr;
};

struct RayHit {
  Ref<Collider> Hit;  // empty: no hit
  Vec3 Point, Normal;
  float Distance = 0;
  Vec2 Uv;  // on a mesh that is not convex: the point's texture coordinates (set 0)
  explicit operator bool() const { return bool(Hit); }
  Ref<SceneObject> Target() const;  // the attached body's object, else the collider's own
};

struct Box {
  Vec3 Center, HalfExtents;
  Quat Rotation;
};

namespace Physics {
constexpr float ContactOffset = 0.01f;  // for all lifts and gaps
constexpr float StepLength = 1.0f / 60;
extern Vec3 Gravity;  // (0, -9.8, 0); only for whoever asks where down is
float Now();          // seconds of physics steps, summed up one by one

// The nearest hit. A ray that starts inside a collider does not meet it; one that starts on a face and goes in does, at
// distance 0.
RayHit Raycast(const Ray& ray, QueryFilter filter = {}, float distance = Unlimited);
RayHit Linecast(Vec3 from, Vec3 to, QueryFilter filter = {});
// The nearest collider that the moving box meets, all those left out that it overlaps at its start.
RayHit BoxCast(const Box& box, Vec3 direction, QueryFilter filter = {}, float distance = Unlimited);

// These fill the caller's buffer and return the filled part; the rest of the buffer becomes empty. Hits come nearest
// first, one for each collider, equally near ones and colliders the oldest first; a small buffer gets the first ones.
std::span<RayHit> RaycastAll(const Ray& ray, std::span<RayHit> buffer, QueryFilter filter = {},
                             float distance = Unlimited);
// Here an overlap at the start counts: at distance 0, with the start's centre as its point.
std::span<RayHit> BoxCastAll(const Box& box, Vec3 direction, std::span<RayHit> buffer, QueryFilter filter = {},
                             float distance = Unlimited);
// Touching counts. A box or sphere of size 0 is a point.
std::span<Ref<Collider>> OverlapBox(const Box& box, std::span<Ref<Collider>> buffer, QueryFilter filter = {});
std::span<Ref<Collider>> OverlapSphere(const Sphere& sphere, std::span<Ref<Collider>> buffer, QueryFilter filter = {});
std::span<Ref<Collider2D>> OverlapPoint(Vec2 point, std::span<Ref<Collider2D>> buffer,
                                        LayerMask layers = LayerMask::AllBut(2));

void Step();  // called by the loop after the components' physics step: asked moves, then contacts, then joint breaks
}  // namespace Physics
