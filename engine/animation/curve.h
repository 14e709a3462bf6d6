#pragma once
// A drawn line from a time, or any other number, to a value.
#include <vector>

// In and Out: how steeply it arrives and leaves.
struct CurveKey {
  float Time = 0, Value = 0, In = 0, Out = 0;
};

// Keys by time. Before the first and after the last it holds their values; without keys it is 0.
struct Curve {
  std::vector<CurveKey> Keys;
  float At(float time) const;
};
