#pragma once
// Vectors, rotations and shapes under the engine's own names.
//
// Space is left-handed: x right, y up, z away from the viewer. Lengths are metres, angles degrees.
// Made empty, a vector is zero and a Quat the identity.
#ifndef GLM_FORCE_CTOR_INIT
#define GLM_FORCE_CTOR_INIT
#endif
#include <concepts>
#include <cstdint>
#include <limits>
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Quat = glm::quat;
using Mat4 = glm::mat4;

enum class Axis { X, Y, Z };
constexpr float Unlimited = std::numeric_limits<float>::infinity();

// Within the tolerance that positions can be trusted to; q and -q are the same rotation.
bool Same(Vec2 a, Vec2 b);
bool Same(Vec3 a, Vec3 b);
bool Same(Quat a, Quat b);

// Length 1, or zero for a vector too short to have a direction.
Vec3 Normalized(Vec3 v);

// Angles turn about z, then x, then y; they read back in [0, 360).
Quat FromAngles(Vec3 degrees);
Vec3 ToAngles(Quat rotation);

// A rotation that turns +z towards `forward`, with `up` as high as possible.
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
// The shortest turn from one direction to another.
Quat TurnBetween(Vec3 from, Vec3 to);
Quat AxisAngle(Vec3 axis, float degrees);
float AngleBetween(Quat a, Quat b);

bool IsFinite(Vec3 v);
bool IsFinite(Quat q);

// All colours are sRGB-encoded; only lit shaders convert.
struct Color {
  float R = 1, G = 1, B = 1, A = 1;
  bool operator==(const Color&) const = default;
};
Color Mix(Color from, Color to, float fraction);

struct Rect {
  float X = 0, Y = 0, Width = 0, Height = 0;
  float Right() const { return X + Width; }
  float Top() const { return Y + Height; }
  Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
  // The lower and left edges belong to the rectangle, the others do not.
  bool Contains(Vec2 p) const { return p.x >= X && p.y >= Y && p.x < Right() && p.y < Top(); }
  bool operator==(const Rect&) const = default;
};

struct Ray {
  Vec3 Origin, Direction;
  Vec3 At(float distance) const { return Origin + Direction * distance; }
};

struct Sphere {
  Vec3 Center;
  float Radius = 0;
};

// An axis-aligned box.
struct Bounds {
  Vec3 Center, Extents;  // Extents: half the size
  static Bounds FromCorners(Vec3 low, Vec3 high) { return {(low + high) / 2.0f, (high - low) / 2.0f}; }
  Vec3 Min() const { return Center - Extents; }
  Vec3 Max() const { return Center + Extents; }
  Vec3 Size() const { return Extents * 2.0f; }
  void Include(Vec3 point);
  void Include(const Bounds& other);
  bool Contains(Vec3 point) const;
  bool Overlaps(const Bounds& other) const;
};

// A text as a number: the CRC-32 of its UTF-8 bytes, the same in every build, because saves hold it. "" is 0.
struct NameHash {
  int32_t Value = 0;
  constexpr NameHash() = default;
  constexpr explicit NameHash(int32_t value) : Value(value) {}
  constexpr NameHash(std::convertible_to<std::string_view> auto const& text) : Value(Of(text)) {}
  bool operator==(const NameHash&) const = default;
  auto operator<=>(const NameHash&) const = default;

 private:
  static constexpr int32_t Of(std::string_view text) {
    uint32_t crc = ~0u;
    for (char c : text) {
      crc ^= uint8_t(c);
      for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (0xEDB88320u & (0u - (crc & 1)));
    }
    return int32_t(~crc);
  }
};

template <>
struct std::hash<NameHash> {
  size_t operator()(NameHash name) const { return size_t(uint32_t(name.Value)); }
};
