#pragma once
// Convex hulls, and the nearest points of any two cores: what the collision library answers.
#include <memory>
#include <span>

#include "physics/shape.h"

class btConvexHullShape;

class ConvexHull {
 public:
  explicit ConvexHull(std::span<const Vec3> points);
  ~ConvexHull();
  void SetScale(Vec3 scale);
  glm::dvec3 Farthest(glm::dvec3 direction) const;  // all in its own space
  const btConvexHullShape& Points() const { return *_points; }

 private:
  std::unique_ptr<btConvexHullShape> _points;
};

// The gap between the cores, their radii left out, and where it ends on b.
struct CoreGap : ShapeGap {
  glm::dvec3 OnB;
};
CoreGap BetweenCores(const ColliderShape& a, const ColliderShape& b);
