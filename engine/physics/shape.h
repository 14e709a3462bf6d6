#pragma once
// Shapes in the world and what can be asked about them: pure functions, in double precision.
//
// Every solid is a core with a radius around it. The core is a box, which may be flat, thin or a point, or a convex
// hull; so a sphere is a point with a radius, a capsule a line with one.
#include <optional>

#include "object/maths.h"

class ConvexHull;

struct ShapeLimits {  // an axis-aligned box
  glm::dvec3 Low, High;
};

struct ColliderShape {
  glm::dvec3 Center;
  glm::dmat3 Axes{1};  // its own x, y and z in the world
  glm::dvec3 Extents;  // half the size of its core
  double Radius = 0;
  const ConvexHull* Core = nullptr;  // instead of the box
  bool IsHollow = false;             // only a box around triangles, which answer rays and nothing else

  bool IsBox() const { return !Core && Radius == 0; }
  bool IsPoint() const { return !Core && Extents == glm::dvec3(); }
};

// What is closer than this touches; a ray that starts no deeper inside starts on the face.
constexpr double TouchDistance = 1e-4;
// What stands on something rests on it, though rounding leaves up to this gap between them.
constexpr double RestDistance = 1e-3;

ShapeLimits LimitsOf(const ColliderShape& shape);
glm::dvec3 ClosestPoint(const ColliderShape& shape, glm::dvec3 point);  // the point itself when it lies inside

// From b to a the shortest way: `Distance` is below 0 if they overlap, then that far a has to go to leave b. Whoever
// cares only for gaps up to some size says so; for a wider one the answer is any number above it.
struct ShapeGap {
  glm::dvec3 Direction;  // of length 1
  double Distance = 0;
};
ShapeGap Between(const ColliderShape& a, const ColliderShape& b, double widest = double(Unlimited));

// A straight way; its direction has length 1.
struct RayPath {
  glm::dvec3 Origin, Direction;
  double Length = 0;
  glm::dvec3 At(double distance) const { return Origin + Direction * distance; }
};
struct ShapeMeeting {
  double Distance = 0;
  glm::dvec3 Normal;             // away from what was met
  bool OverlapsAtStart = false;  // by more than a touch; then it never meets it from outside
  glm::dvec2 Uv{0};              // of triangles that lie on a texture
};
std::optional<ShapeMeeting> Meet(const RayPath& ray, const ColliderShape& shape);
std::optional<ShapeMeeting> Meet(const ColliderShape& moved, glm::dvec3 direction, double length,
                                 const ColliderShape& other);

// One of the points where `moved` touches the other, standing where it met it.
glm::dvec3 TouchPoint(const ColliderShape& moved, const ShapeMeeting& meeting, const ColliderShape& other);
