#include "physics/hull.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>

#include "physics/simplex.h"

static_assert(sizeof(btScalar) == 8, "the single-precision library is up to 0.5 m wrong");
using glm::dvec3;

namespace {
btVector3 ToLibrary(dvec3 v) { return {v.x, v.y, v.z}; }
dvec3 FromLibrary(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

dvec3 Farthest(const ColliderShape& shape, dvec3 direction) {
  const dvec3 local = direction * shape.Axes;
  const dvec3 corner = shape.Core ? shape.Core->Farthest(local)
                                  : glm::mix(-shape.Extents, shape.Extents, glm::greaterThan(local, dvec3()));
  return shape.Center + shape.Axes * corner;
}

// A shape's core as the library wants it.
struct LibraryCore {
  explicit LibraryCore(const ColliderShape& shape) : Box(ToLibrary(shape.Extents)) {
    Box.setMargin(0);
    const glm::dmat3& m = shape.Axes;
    Pose.setBasis({m[0][0], m[1][0], m[2][0], m[0][1], m[1][1], m[2][1], m[0][2], m[1][2], m[2][2]});
    Pose.setOrigin(ToLibrary(shape.Center));
    Solid = shape.Core ? static_cast<const btConvexShape*>(&shape.Core->Points()) : &Box;
  }
  btBoxShape Box;
  btTransform Pose;
  const btConvexShape* Solid;
};

// None if they overlap or touch.
std::optional<CoreGap> BetweenSeparate(const ColliderShape& a, const ColliderShape& b) {
  constexpr int MostSteps = 100;
  Simplex simplex;  // of differences between points of a and points of b
  dvec3 way = a.Center == b.Center ? dvec3(0, 1, 0) : a.Center - b.Center;
  for (int i = 0; i < MostSteps; ++i) {
    const dvec3 onB = Farthest(b, way), difference = Farthest(a, -way) - onB;
    const double squaredLength = glm::dot(way, way);
    const bool isNearest = i > 0 && squaredLength - glm::dot(way, difference) <= 1e-12 * squaredLength;
    if (isNearest || simplex.Has(difference)) break;
    simplex.Add(difference, onB);
    way = simplex.Narrow();
    if (simplex.HoldsOrigin() || glm::dot(way, way) < 1e-20) return {};
  }
  const double distance = glm::length(way);
  return CoreGap{{way / distance, distance}, simplex.OnB()};
}

// How far a has to go that way until it has left b.
CoreGap LeaveBy(const ColliderShape& a, const ColliderShape& b, dvec3 way) {
  const dvec3 onB = Farthest(b, way);
  return {{way, std::min(glm::dot(way, Farthest(a, -way) - onB), 0.0)}, onB};
}

// A way out that is no longer than the given one: where a stands behind it, what is nearest shows a shorter one.
CoreGap Shortened(const ColliderShape& a, const ColliderShape& b, CoreGap best) {
  constexpr int MostSteps = 10;
  constexpr double Beyond = 0.001;
  for (int i = 0; i < MostSteps; ++i) {
    ColliderShape outside = a;
    outside.Center += best.Direction * (Beyond - best.Distance);
    const std::optional<CoreGap> gap = BetweenSeparate(outside, b);
    if (!gap) break;
    const CoreGap next = LeaveBy(a, b, gap->Direction);
    if (next.Distance <= best.Distance + 1e-9) break;
    best = next;
  }
  return best;
}

// The shortest way out of an overlap. The library mostly finds it. Where it loses itself, which shows because the depth
// that it tells is not how far they reach into each other, other starts help.
CoreGap WayOut(const ColliderShape& a, const ColliderShape& b) {
  const LibraryCore coreA(a), coreB(b);
  CoreGap best{{{}, -double(Unlimited)}, {}};
  const dvec3 apart = a.Center == b.Center ? dvec3(0, 1, 0) : glm::normalize(a.Center - b.Center);
  for (dvec3 start : {apart, dvec3(1, 0, 0), dvec3(0, 1, 0), dvec3(0, 0, 1)}) {
    btGjkEpaSolver2::sResults found;
    btGjkEpaSolver2::Penetration(coreA.Solid, coreA.Pose, coreB.Solid, coreB.Pose, ToLibrary(start), found, false);
    const dvec3 out = FromLibrary(found.witnesses[1] - found.witnesses[0]);
    const double depth = glm::length(out);
    CoreGap way = LeaveBy(a, b, depth > 1e-9 ? out / depth : start);
    const bool isFound = depth > 1e-9 && std::abs(way.Distance + depth) < 1e-9;
    if (!isFound) way = Shortened(a, b, way);
    if (way.Distance > best.Distance) best = way;
    if (isFound) break;
  }
  return best;
}
}  // namespace

ConvexHull::ConvexHull(std::span<const Vec3> points) : _points(std::make_unique<btConvexHullShape>()) {
  btConvexHullComputer computer;  // its own vertices are rounded
  computer.compute(&points.data()->x, sizeof(Vec3), int(points.size()), 0, 0);
  for (int i = 0; i < computer.original_vertex_index.size(); ++i)
    _points->addPoint(ToLibrary(points[size_t(computer.original_vertex_index[i])]), false);
  _points->setMargin(0);
  _points->recalcLocalAabb();
}
ConvexHull::~ConvexHull() = default;

void ConvexHull::SetScale(Vec3 scale) { _points->setLocalScaling(ToLibrary(scale)); }

dvec3 ConvexHull::Farthest(dvec3 direction) const {
  const btVector3 *points = _points->getUnscaledPoints(), &scale = _points->getLocalScalingNV();
  const btVector3 wanted = ToLibrary(direction) * scale;
  int farthest = 0;
  for (int i = 1; i < _points->getNumPoints(); ++i)
    if (points[i].dot(wanted) > points[farthest].dot(wanted)) farthest = i;
  return FromLibrary(points[farthest] * scale);
}

CoreGap BetweenCores(const ColliderShape& a, const ColliderShape& b) {
  const std::optional<CoreGap> gap = BetweenSeparate(a, b);
  return gap ? *gap : WayOut(a, b);
}
