#include "object/maths.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(Axis, "Vantor.Engine.Axis") {
  type.Member("X", Axis::X);
  type.Member("Y", Axis::Y);
  type.Member("Z", Axis::Z);
}
TYPE(Bounds, "Vantor.Engine.Bounds") {
  type.Field("Center", &Bounds::Center);
  type.Field("Extents", &Bounds::Extents);
}

namespace {
constexpr float SameSquaredDistance = 1e-10f;
constexpr float ShortestDirection = 1e-5f;

float InTurn(float degrees) {
  float turned = std::fmod(degrees, 360.0f);
  if (turned < 0) turned += 360.0f;
  return turned >= 360.0f ? 0.0f : turned;
}
}  // namespace

bool Same(Vec2 a, Vec2 b) { return glm::dot(a - b, a - b) < SameSquaredDistance; }
bool Same(Vec3 a, Vec3 b) { return glm::dot(a - b, a - b) < SameSquaredDistance; }
bool Same(Quat a, Quat b) { return std::abs(glm::dot(a, b)) > 1 - 1e-6f; }

Vec3 Normalized(Vec3 v) {
  float length = glm::length(v);
  return length > ShortestDirection ? v / length : Vec3();
}

Quat AxisAngle(Vec3 axis, float degrees) {
  Vec3 unit = Normalized(axis);
  return unit == Vec3() ? Quat() : glm::angleAxis(glm::radians(degrees), unit);
}

Quat FromAngles(Vec3 degrees) {
  return AxisAngle({0, 1, 0}, degrees.y) * AxisAngle({1, 0, 0}, degrees.x) * AxisAngle({0, 0, 1}, degrees.z);
}

Vec3 ToAngles(Quat rotation) {
  glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));  // m[column][row]
  float sinX = -m[2][1];
  Vec3 radians;
  if (std::abs(sinX) < 0.99999f) {
    radians = {std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
  } else {  // looking straight up or down, y and z turn about the same line: all of it goes to y
    radians = {std::copysign(glm::half_pi<float>(), sinX), std::atan2(-m[0][2], m[0][0]), 0};
  }
  Vec3 degrees = glm::degrees(radians);
  return {InTurn(degrees.x), InTurn(degrees.y), InTurn(degrees.z)};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  Vec3 z = Normalized(forward);
  if (z == Vec3()) return {};
  Vec3 x = Normalized(glm::cross(up, z));
  if (x == Vec3()) return TurnBetween({0, 0, 1}, z);
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Quat TurnBetween(Vec3 from, Vec3 to) {
  Vec3 a = Normalized(from), b = Normalized(to);
  if (a == Vec3() || b == Vec3()) return {};
  float cosine = glm::dot(a, b);
  if (cosine < -0.999999f) {  // opposite: any axis at a right angle serves
    Vec3 side = std::abs(a.y) < 0.9f ? glm::cross(a, Vec3(0, 1, 0)) : glm::cross(a, Vec3(1, 0, 0));
    return AxisAngle(side, 180);
  }
  Vec3 axis = glm::cross(a, b);
  return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

float AngleBetween(Quat a, Quat b) {
  float cosine = std::min(std::abs(glm::dot(a, b)), 1.0f);
  return cosine > 1 - 1e-6f ? 0 : glm::degrees(2 * std::acos(cosine));
}

bool IsFinite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
bool IsFinite(Quat q) { return std::isfinite(q.x) && std::isfinite(q.y) && std::isfinite(q.z) && std::isfinite(q.w); }

Color Mix(Color from, Color to, float fraction) {
  auto mix = [fraction](float a, float b) { return a + (b - a) * fraction; };
  return {mix(from.R, to.R), mix(from.G, to.G), mix(from.B, to.B), mix(from.A, to.A)};
}

void Bounds::Include(Vec3 point) { *this = FromCorners(glm::min(Min(), point), glm::max(Max(), point)); }

void Bounds::Include(const Bounds& other) {
  *this = FromCorners(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

bool Bounds::Contains(Vec3 point) const { return glm::all(glm::lessThanEqual(glm::abs(point - Center), Extents)); }

bool Bounds::Overlaps(const Bounds& other) const {
  return glm::all(glm::lessThanEqual(glm::abs(other.Center - Center), Extents + other.Extents));
}
