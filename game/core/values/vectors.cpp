#include "game/core/values/vectors.h"

#include <cmath>
#include <limits>
#include <optional>

#include "data/text.h"
#include "object/log.h"
#include "object/random.h"

namespace {
template <int Count>
std::optional<std::array<double, Count>> Numbers(std::string_view text) {
  std::array<double, Count> numbers;
  for (int i = 0; i < Count; ++i) {
    const size_t end = text.find(',');
    const auto number = ParseNumber(text.substr(0, end), NumberStyle::Any);
    if (!number || (end == text.npos) != (i == Count - 1)) return std::nullopt;
    numbers[size_t(i)] = *number;
    text.remove_prefix(std::min(end, text.size() - 1) + 1);
  }
  return numbers;
}

std::string WithoutBrackets(std::string_view text) {
  std::string rest(text);
  std::erase_if(rest, [](char sign) { return sign == '(' || sign == ')'; });
  return rest;
}

void CannotParse(const std::string& text) { Log::Warning("Cannot parse text: " + text); }

bool IsWhole(double number) { return number == std::trunc(number) && std::abs(number) <= INT32_MAX; }
}  // namespace

std::string ToInvariantString(Vec2 vector) { return "(" + NumberText(vector.x) + ", " + NumberText(vector.y) + ")"; }
std::string ToInvariantString(Vec3 vector) {
  return "(" + NumberText(vector.x) + ", " + NumberText(vector.y) + ", " + NumberText(vector.z) + ")";
}

Vec3 ParseVector3(std::string_view text) {
  const std::string rest = WithoutBrackets(text);
  if (const auto numbers = Numbers<3>(rest)) return {(*numbers)[0], (*numbers)[1], (*numbers)[2]};
  CannotParse(rest);
  return {};
}

Int2 ParseVector2Int(std::string_view text) {
  const std::string rest = WithoutBrackets(text);
  const auto numbers = Numbers<2>(rest);
  if (numbers && IsWhole((*numbers)[0]) && IsWhole((*numbers)[1])) return {int((*numbers)[0]), int((*numbers)[1])};
  CannotParse(rest);
  return {};
}

bool IsSameDirection(Vec3 a, Vec3 b) { return glm::dot(Normalized(a), Normalized(b)) >= 0; }

bool IsValid(Quat rotation) {
  return !std::isnan(rotation.x + rotation.y + rotation.z + rotation.w) && rotation != Quat(0, 0, 0, 0);
}

bool IsDefault(Quat rotation) {
  const auto isZero = [](float part) { return std::abs(part) < 8 * std::numeric_limits<float>::denorm_min(); };
  return isZero(rotation.x) && isZero(rotation.y) && isZero(rotation.z) && isZero(rotation.w);
}

float MaxComponent(Vec2 vector) { return vector.x > vector.y ? vector.x : vector.y; }
float MaxComponent(Vec3 vector) { return MaxComponent(Vec2(vector.x, MaxComponent(Vec2(vector.y, vector.z)))); }

std::vector<Vec2> GetCartesianProduct(const std::vector<float>& optionsX, const std::vector<float>& optionsY) {
  std::vector<Vec2> all;
  for (const float x : optionsX)
    for (const float y : optionsY) all.emplace_back(x, y);
  return all;
}
std::vector<Vec3> GetCartesianProduct(const std::vector<float>& optionsX, const std::vector<float>& optionsY,
                                      const std::vector<float>& optionsZ) {
  std::vector<Vec3> all;
  for (const Vec2& start : GetCartesianProduct(optionsX, optionsY))
    for (const float z : optionsZ) all.emplace_back(start, z);
  return all;
}
std::vector<Vec3> GetCubeVertices(float scale) {
  const std::vector<float> ends{-scale / 2, scale / 2};
  return GetCartesianProduct(ends, ends, ends);
}

Vec3 GetRandomPoint(const Bounds& box) {
  const Vec3 low = box.Min(), high = box.Max();
  const float x = Random::Range(low.x, high.x), y = Random::Range(low.y, high.y);
  return {x, y, Random::Range(low.z, high.z)};
}
bool Contains(const Bounds& box, const Bounds& other) { return box.Contains(other.Min()) && box.Contains(other.Max()); }
float GetVolume(const Bounds& box) {
  const Vec3 size = box.Size();
  return size.x * size.y * size.z;
}
