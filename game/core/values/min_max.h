#pragma once
// Ranges of numbers. Data writes [0.8, 1.2].
#include <algorithm>
#include <array>

#include "object/described.h"
#include "object/random.h"

template <class T>
class MinMax {
 public:
  T Min = 0, Max = 0;

  // Floats may be Max itself, whole numbers stay below it.
  T GetRandomValue() const { return Random::Range(Min, Max); }
  float Lerp(float ratio) const { return float(Min) + std::clamp(ratio, 0.0f, 1.0f) * (float(Max) - float(Min)); }
  bool operator==(const MinMax&) const = default;

 private:
  DESCRIBED;
  std::array<T, 2> Bounds() const { return {Min, Max}; }
  void SetBounds(std::array<T, 2> bounds) { Min = bounds[0], Max = bounds[1]; }
};
using MinMaxFloat = MinMax<float>;
using MinMaxInt = MinMax<int>;
