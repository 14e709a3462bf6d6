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

// The radii do not count here.
struct NearestPoints {
  glm::dvec3 OnA, OnB;
  bool Overlap = false;  // then a leaves b by moving from OnA to OnB
  glm::dvec3 Direction;  // of length 1, from b to a, also where both points are the same
};
NearestPoints NearestOfCores(const ColliderShape& a, const ColliderShape& b);
