#pragma once
// BoundingVolume: how far a place reaches: a ball or a box around a point.
//
//   "StartVolume": { "type": "BoxBoundingVolume", "Size": [2, 2, 1] }
//   if (_startVolume->Contains(door, visitor)) ...
#include "object/described.h"
#include "object/maths.h"

class BoundingVolume {
 public:
  virtual ~BoundingVolume() = default;
  virtual float Range() const = 0;  // the radius of the ball that holds it
  // `offset` makes it larger: a ball by that on each side, a box by half of it.
  virtual bool Contains(Vec3 center, Vec3 point, float offset = 0) const = 0;
};

class SphereBoundingVolume : public BoundingVolume {
  DESCRIBED;

 public:
  float Range() const override { return _radius; }
  bool Contains(Vec3 center, Vec3 point, float offset) const override;

 private:
  float _radius = 1;
};

class BoxBoundingVolume : public BoundingVolume {
  DESCRIBED;

 public:
  float Range() const override { return glm::length(_size) / 2; }
  bool Contains(Vec3 center, Vec3 point, float offset) const override;

 private:
  Vec3 _size{1, 1, 1};
};
