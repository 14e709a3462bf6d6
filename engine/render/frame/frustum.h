#pragma once
#include "object/maths.h"

// What a camera sees: six planes that point inwards.
struct Frustum {
  // Of a view and its projection; with a pose behind them it tells what is seen in that thing's own space.
  explicit Frustum(const Mat4& viewProjection);
  bool Sees(const Bounds& box, float margin = 0) const;
  Vec4 Planes[6];
};
