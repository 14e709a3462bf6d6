/*
 * Answers rays, moved boxes and overlap questions about the colliders of the world. A question is
 * turned into double precision and dropped if its numbers are unusable. Cast and Overlap then take
 * candidates from ColliderWorld, filter them, test their exact shapes and sort what they find into
 * the caller's own buffer. The tests read a shape as it was last placed, so colliders posed by
 * others have to be placed first. The single-hit functions are the same casts with a buffer of
 * one.
 */
#include <cmath>

#include "physics/body.h"
#include "physics/collider.h"
#include "physics/sorted_buffer.h"
#include "physics/world.h"

using glm::dvec3;

// How queries look at one collider.
struct ColliderQuery {
  static bool Wants(const Collider& collider, QueryFilter filter) {
    return filter.Layers.Has(collider._layer) && (filter.OnTriggers == Triggers::Find || !collider._isTrigger) &&
           (!filter.Only || (*filter.Only)(collider));
  }
  static const ColliderShape& Place(const Collider& collider) { return collider.Placed(); }  // where it is now
  static const ColliderShape& Placed(const Collider& collider) { return collider._shape; }   // where it was last placed
  // For a hollow collider the box only rules out: a ray that starts inside it still gets a
  // meeting, marked as an overlap, and so goes on to the triangles.
  static std::optional<ShapeMeeting> MeetRay(const Collider& collider, const RayPath& ray) {
    const std::optional<ShapeMeeting> meeting = Meet(ray, collider._shape);
    return meeting && collider._shape.IsHollow ? collider.MeetHollow(ray) : meeting;
  }
};

namespace {
// Measured in doubles, since squaring a large float could overflow. A zero, NaN or infinite
// direction fails the comparisons and gives no way; a negative distance becomes 0. Direction (3,
// 0, 3) is divided by 4.243, so distances stay in world units.
std::optional<RayPath> WayOf(Vec3 origin, Vec3 direction, float distance) {
  const double length = glm::length(dvec3(direction));
  const bool isSound = IsFinite(origin) && length > 0 && length < double(Unlimited) && !std::isnan(distance);
  if (!isSound) return {};
  return RayPath{origin, dvec3(direction) / length, std::max(double(distance), 0.0)};
}

bool IsSound(const Box& box) { return IsFinite(box.Center) && IsFinite(box.HalfExtents) && IsFinite(box.Rotation); }
ColliderShape ShapeOf(const Box& box) {
  ColliderShape shape;
  shape.Center = box.Center;
  shape.Axes = glm::mat3_cast(glm::normalize(glm::dquat(box.Rotation)));
  shape.Extents = glm::abs(dvec3(box.HalfExtents));
  return shape;
}
ColliderShape ShapeOf(const Sphere& sphere) {
  ColliderShape shape;
  shape.Center = sphere.Center;
  shape.Radius = std::abs(double(sphere.Radius));
  return shape;
}

// Entries of an earlier question must not survive in a reused buffer, even though the returned
// span is empty.
template <class Entry>
std::span<Entry> Nothing(std::span<Entry> buffer) {
  std::fill(buffer.begin(), buffer.end(), Entry());
  return buffer.first(0);
}

RayHit HitOf(const Collider& collider, const ShapeMeeting& meeting) {
  return {const_cast<Collider&>(collider), {}, Vec3(meeting.Normal), float(meeting.Distance), Vec2(meeting.Uv)};
}
bool IsNearer(const RayHit& a, const RayHit& b) {
  return a.Distance != b.Distance ? a.Distance < b.Distance : a.Hit.InstanceId() < b.Hit.InstanceId();
}

enum class StartOverlaps { Skip, Count };

// meet(collider, way) says where something of the size of `moved` meets the collider, point(collider, meeting) finds
// the point where it touches.
template <class Meet, class Point>
std::span<RayHit> Cast(const ShapeLimits& moved, RayPath way, std::span<RayHit> buffer, QueryFilter filter,
                       StartOverlaps overlaps, Meet meet, Point point) {
  SortedBuffer hits(buffer, &IsNearer);
  const auto test = [&](const Collider& collider) {
    if (!ColliderQuery::Wants(collider, filter)) return;
    const std::optional<ShapeMeeting> meeting = meet(collider, way);
    if (!meeting || (meeting->OverlapsAtStart && overlaps == StartOverlaps::Skip)) return;
    RayHit hit = HitOf(collider, *meeting);
    // Asked before the point is found, because TouchPoint would be wasted work for a hit that gets
    // no room.
    if (!hits.Takes(hit) || !collider.IsActiveAndEnabled()) return;
    hit.Point = Vec3(meeting->OverlapsAtStart ? way.Origin : point(collider, *meeting));
    hits.Add(hit);
    // Once the buffer is full, a farther collider cannot enter, so the way ends at the last hit
    // kept. With that hit at 5 the length becomes 5.0001; the margin still lets in ties, which
    // InstanceId decides.
    if (hits.IsFull()) way.Length = std::min(way.Length, double(hits.Last().Distance) + TouchDistance);
  };
  ColliderWorld& world = ColliderWorld::Get();
  for (const BoxTree::Passed& passed : world.Along(moved, way.Direction, way.Length)) {
    // Ends the whole search, which holds only while Along gives its candidates with rising
    // distance.
    if (passed.Distance > way.Length) break;
    test(*passed.Target);
  }
  for (const Collider* collider : world.PosedByOthers()) {
    if (!ColliderQuery::Wants(*collider, filter)) continue;  // to place one takes long
    // `test` reads the shape as last placed and does not place it itself.
    ColliderQuery::Place(*collider);
    test(*collider);
  }
  return hits.Finish();
}

std::span<RayHit> CastBox(const Box& box, Vec3 direction, std::span<RayHit> buffer, QueryFilter filter, float distance,
                          StartOverlaps overlaps) {
  if (!IsSound(box)) return Nothing(buffer);
  std::optional<RayPath> way = WayOf(box.Center, direction, distance);
  if (!way && overlaps == StartOverlaps::Skip) return Nothing(buffer);
  // Reached with StartOverlaps::Count when the direction is unusable or the distance is NaN.
  // Overlaps found this way carry the normal (0, -1, 0), the reverse of this direction.
  if (!way) way = RayPath{box.Center, {0, 1, 0}, 0};  // it goes nowhere, and overlaps what it overlaps
  const ColliderShape shape = ShapeOf(box);
  return Cast(
      LimitsOf(shape), *way, buffer, filter, overlaps,
      [&](const Collider& collider, const RayPath& rest) -> std::optional<ShapeMeeting> {
        const ColliderShape& other = ColliderQuery::Placed(collider);
        return other.IsHollow ? std::nullopt : Meet(shape, rest.Direction, rest.Length, other);
      },
      [&](const Collider& collider, const ShapeMeeting& meeting) {
        ColliderShape there = shape;
        there.Center += way->Direction * meeting.Distance;
        return TouchPoint(there, meeting, ColliderQuery::Placed(collider));
      });
}

std::span<Ref<Collider>> Overlap(const ColliderShape& shape, std::span<Ref<Collider>> buffer, QueryFilter filter) {
  SortedBuffer found(buffer, OldestFirst());
  for (Collider* collider : ColliderWorld::Get().Near(LimitsOf(shape))) {
    if (!ColliderQuery::Wants(*collider, filter)) continue;
    const ColliderShape& other = ColliderQuery::Placed(*collider);
    // With TouchDistance as the widest gap of interest, two boxes are given up at the first axis
    // that parts them by more.
    const bool touches = !other.IsHollow && Between(shape, other, TouchDistance).Distance <= TouchDistance;
    if (touches && collider->IsActiveAndEnabled()) found.Add(*collider);
  }
  return found.Finish();
}
}  // namespace

Ref<SceneObject> RayHit::Target() const {
  if (!Hit) return {};
  const Ref<Body> body = Hit->AttachedBody();
  return body ? body->OwnObject() : Hit->OwnObject();
}

// Takes no filter and does not ask whether the collider is enabled, so one that is switched off
// answers too.
RayHit Collider::Raycast(const Ray& ray, float distance) const {
  const std::optional<RayPath> way = WayOf(ray.Origin, ray.Direction, distance);
  // Called for its effect: MeetRay reads the stored shape, which this brings up to date.
  Placed();
  const auto meeting = way ? ColliderQuery::MeetRay(*this, *way) : std::nullopt;
  if (!meeting || meeting->OverlapsAtStart) return {};
  RayHit hit = HitOf(*this, *meeting);
  hit.Point = Vec3(way->At(meeting->Distance));
  return hit;
}

namespace Physics {
std::span<RayHit> RaycastAll(const Ray& ray, std::span<RayHit> buffer, QueryFilter filter, float distance) {
  const std::optional<RayPath> way = WayOf(ray.Origin, ray.Direction, distance);
  if (!way) return Nothing(buffer);
  return Cast({way->Origin, way->Origin}, *way, buffer, filter, StartOverlaps::Skip, &ColliderQuery::MeetRay,
              [&](const Collider&, const ShapeMeeting& meeting) { return way->At(meeting.Distance); });
}

RayHit Raycast(const Ray& ray, QueryFilter filter, float distance) {
  RayHit nearest;
  RaycastAll(ray, {&nearest, 1}, filter, distance);
  return nearest;
}

// Equal ends leave a direction of length 0, and so no hit. From (0, 5, 0) to (0, 1, 0) the ray is
// 4 long.
RayHit Linecast(Vec3 from, Vec3 to, QueryFilter filter) {
  return Raycast({from, to - from}, filter, glm::distance(from, to));
}

std::span<RayHit> BoxCastAll(const Box& box, Vec3 direction, std::span<RayHit> buffer, QueryFilter filter,
                             float distance) {
  return CastBox(box, direction, buffer, filter, distance, StartOverlaps::Count);
}

// Skips what it starts in, unlike BoxCastAll: with room for one hit, an overlap at distance 0
// would hide the first thing ahead.
RayHit BoxCast(const Box& box, Vec3 direction, QueryFilter filter, float distance) {
  RayHit nearest;
  CastBox(box, direction, {&nearest, 1}, filter, distance, StartOverlaps::Skip);
  return nearest;
}

std::span<Ref<Collider>> OverlapBox(const Box& box, std::span<Ref<Collider>> buffer, QueryFilter filter) {
  return IsSound(box) ? Overlap(ShapeOf(box), buffer, filter) : Nothing(buffer);
}

std::span<Ref<Collider>> OverlapSphere(const Sphere& sphere, std::span<Ref<Collider>> buffer, QueryFilter filter) {
  const bool isSound = IsFinite(sphere.Center) && std::isfinite(sphere.Radius);
  return isSound ? Overlap(ShapeOf(sphere), buffer, filter) : Nothing(buffer);
}
}  // namespace Physics
