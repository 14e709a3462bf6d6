#pragma once
// Where something stands in a larger box: texts in their rectangle, children in their layout.
#include "object/maths.h"

enum class Alignment {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

// From the lower left (0, 0) to the upper right (1, 1).
constexpr Vec2 FractionOf(Alignment alignment) {
  return {float(int(alignment) % 3) / 2, 1 - float(int(alignment) / 3) / 2};
}
