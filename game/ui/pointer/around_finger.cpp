/*
 * Spreads eight points evenly on a circle, its radius turned from millimetres into pixels: 5 mm at
 * 254 dots per inch are 50 pixels.
 */
#include "game/ui/pointer/around_finger.h"

#include <cmath>

#include "device/host.h"

std::array<Vec2, 8> AroundFinger(Vec2 finger, float millimetres) {
  const float pixels = millimetres / 25.4f * Host::Current().Device->Dpi();
  std::array<Vec2, 8> points;
  for (size_t i = 0; i < points.size(); ++i) {
    const float angle = 2 * glm::pi<float>() * float(i) / float(points.size());
    points[i] = finger + pixels * Vec2(std::cos(angle), std::sin(angle));
  }
  return points;
}
