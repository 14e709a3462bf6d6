#include "physics/hull.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <LinearMath/btConvexHullComputer.h>

static_assert(sizeof(btScalar) == 8, "the single-precision library is up to 0.5 m wrong");
using glm::dvec3;

namespace {
btVector3 ToLibrary(dvec3 v) { return {v.x, v.y, v.z}; }
dvec3 FromLibrary(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

// A shape's core as the library wants it. Both stand near the first one's centre, where numbers are exact.
struct LibraryCore {
  LibraryCore(const ColliderShape& shape, dvec3 origin) : Box(ToLibrary(shape.Extents)) {
    Box.setMargin(0);
    const glm::dmat3& m = shape.Axes;
    Pose.setBasis({m[0][0], m[1][0], m[2][0], m[0][1], m[1][1], m[2][1], m[0][2], m[1][2], m[2][2]});
    Pose.setOrigin(ToLibrary(shape.Center - origin));
    Solid = shape.Core ? static_cast<const btConvexShape*>(&shape.Core->Points()) : &Box;
  }
  btBoxShape Box;
  btTransform Pose;
  const btConvexShape* Solid;
};

dvec3 DirectionOr(dvec3 v, dvec3 otherwise) {
  const double length = glm::length(v);
  return length > 1e-9 ? v / length : otherwise;
}
}  // namespace

ConvexHull::ConvexHull(std::span<const Vec3> points) : _points(std::make_unique<btConvexHullShape>()) {
  btConvexHullComputer computer;
  computer.compute(&points.data()->x, sizeof(Vec3), int(points.size()), 0, 0);
  for (int i = 0; i < computer.vertices.size(); ++i) _points->addPoint(computer.vertices[i], false);
  _points->setMargin(0);
  _points->recalcLocalAabb();
}
ConvexHull::~ConvexHull() = default;

void ConvexHull::SetScale(Vec3 scale) { _points->setLocalScaling(ToLibrary(scale)); }

dvec3 ConvexHull::Farthest(dvec3 direction) const {
  return FromLibrary(_points->localGetSupportingVertexWithoutMargin(ToLibrary(direction)));
}

NearestPoints NearestOfCores(const ColliderShape& a, const ColliderShape& b) {
  const LibraryCore coreA(a, a.Center), coreB(b, a.Center);
  const dvec3 apart = a.Center - b.Center;
  const btVector3 guess = apart == dvec3() ? btVector3(0, 1, 0) : ToLibrary(apart);
  btGjkEpaSolver2::sResults found;
  if (btGjkEpaSolver2::Distance(coreA.Solid, coreA.Pose, coreB.Solid, coreB.Pose, guess, found)) {
    const dvec3 onA = FromLibrary(found.witnesses[0]), onB = FromLibrary(found.witnesses[1]);
    return {onA + a.Center, onB + a.Center, false, DirectionOr(onA - onB, DirectionOr(apart, {0, 1, 0}))};
  }
  if (btGjkEpaSolver2::Penetration(coreA.Solid, coreA.Pose, coreB.Solid, coreB.Pose, guess, found, false)) {
    const dvec3 onA = FromLibrary(found.witnesses[0]), onB = FromLibrary(found.witnesses[1]);
    return {onA + a.Center, onB + a.Center, true, DirectionOr(onB - onA, DirectionOr(apart, {0, 1, 0}))};
  }
  return {a.Center, a.Center, true, DirectionOr(apart, {0, 1, 0})};  // it gives up only where they just touch
}
