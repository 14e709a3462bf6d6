#pragma once
#include <vector>

#include "object/maths.h"

struct ColorKey {
  float Time = 0;
  Color Tint;
  bool operator==(const ColorKey&) const = default;
};

// A number along a line from 0 to 1; keys in order of time.
struct RampKey {
  float Time = 0, Value = 0;
  bool operator==(const RampKey&) const = default;
};
float RampAt(const std::vector<RampKey>& keys, float time, float otherwise = 1);

// Colours along a line from 0 to 1, and separately their alphas. Nothing is clamped.
struct Gradient {
  std::vector<ColorKey> Colors;
  std::vector<RampKey> Alphas;
  Color At(float time) const;
  bool IsEmpty() const { return Colors.empty() && Alphas.empty(); }
  bool operator==(const Gradient&) const = default;
};
