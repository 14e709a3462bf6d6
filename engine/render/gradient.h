#pragma once
#include <utility>
#include <vector>

#include "object/maths.h"

// Colours along a line from 0 to 1, and separately their alphas; keys in order of time. Nothing is clamped.
struct Gradient {
  std::vector<std::pair<float, Color>> Colors;
  std::vector<std::pair<float, float>> Alphas;
  Color At(float time) const;
  bool operator==(const Gradient&) const = default;
};
