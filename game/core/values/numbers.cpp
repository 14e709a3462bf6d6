/*
 * Rounds a number to a multiple, to a power or to one of several candidates.
 */
#include "game/core/values/numbers.h"

#include <cmath>
#include <limits>

#include "object/error.h"

float ToNearestMultiple(float value, float factor) { return std::round(value / factor) * factor; }

float ToNearestPower(float value, float base) {
  // Written as a negation so that NaN is refused too.
  if (!(value > 0)) throw RangeError("self");
  if (!(base > 1)) throw RangeError("base");
  const float exponent = float(std::log(double(value)) / std::log(double(base)));
  return float(std::pow(double(base), std::nearbyint(double(exponent))));
}

float ToNearestValue(float value, std::span<const float> values) {
  float nearest = value, least = std::numeric_limits<float>::max();
  for (const float candidate : values) {
    const float distance = std::abs(value - candidate);
    // Strictly less, so the first of equals stays, and a NaN candidate, whose distance compares
    // false, is passed over.
    if (!(distance < least)) continue;
    nearest = candidate;
    least = distance;
  }
  return nearest;
}
