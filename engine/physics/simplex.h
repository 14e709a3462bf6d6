#pragma once
// Simplex: up to four points, and which part of what they span is nearest to the origin. The library's own answers to
// this question are wrong once in a thousand times, by centimetres; here every part is tried.
#include <array>
#include <optional>

#include "object/maths.h"

class Simplex {
 public:
  void Add(glm::dvec3 point, glm::dvec3 onB) { _corners[size_t(_count++)] = {point, onB}; }
  bool Has(glm::dvec3 point) const;
  // Keeps only the corners of that part, and returns its nearest point.
  glm::dvec3 Narrow();
  bool HoldsOrigin() const { return _count == 4; }  // after Narrow
  glm::dvec3 OnB() const;                           // of the nearest point

 private:
  struct Corner {
    glm::dvec3 Point, OnB;
    double Weight = 0;  // of the nearest point
  };
  struct Part {
    std::array<uint8_t, 4> Corners{};
    int Count = 0;
  };
  using Weights = std::array<double, 4>;
  std::optional<Weights> Weigh(const Part& part) const;

  std::array<Corner, 4> _corners;
  int _count = 0;
};
