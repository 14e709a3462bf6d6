#include "game/scene/proxies/record_tree.h"

#include <algorithm>

namespace {
constexpr float End = 1e4f;  // of any house, in metres

bool IsInHouse(Vec3 place) {
  return IsFinite(place) && std::max({std::abs(place.x), std::abs(place.y), std::abs(place.z)}) < End;
}

bool IsTurn(Quat rotation) { return std::abs(glm::length(rotation) - 1) < 0.5f; }

void HealBelow(ObjectProxyData& data, Vec3 place, bool& isHealed) {
  static const ObjectProxyData s_fresh;
  const auto heal = [&](auto& part, bool isSound, const auto& healthy) {
    if (isSound) return;
    part = healthy;
    data.IsDirty = isHealed = true;
  };
  heal(data.Bounds, IsInHouse(data.Bounds.Center) && IsInHouse(data.Bounds.Extents), s_fresh.Bounds);
  heal(data.Position, IsInHouse(data.Position), place);
  heal(data.Rotation, IsTurn(data.Rotation), s_fresh.Rotation);
  heal(data.Scale, IsInHouse(data.Scale), s_fresh.Scale);
  for (const auto& child : data.ChildrenData) HealBelow(*child, data.Position, isHealed);
}
}  // namespace

namespace RecordTree {
bool IsDirty(const ObjectProxyData& data) {
  return data.IsDirty || std::any_of(data.ChildrenData.begin(), data.ChildrenData.end(),
                                     [](const auto& child) { return IsDirty(*child); });
}

void MarkClean(ObjectProxyData& data) {
  data.IsDirty = false;
  for (const auto& child : data.ChildrenData) MarkClean(*child);
}

size_t CountBelow(const ObjectProxyData& data) {
  size_t count = data.ChildrenData.size();
  for (const auto& child : data.ChildrenData) count += CountBelow(*child);
  return count;
}

bool Heal(ObjectProxyData& data) {
  bool isHealed = false;
  HealBelow(data, {}, isHealed);
  return isHealed;
}

void Carry(ObjectProxyData& data, const Pose& from, const Pose& to) {
  data.Position = to.ToWorld(from.ToLocal(data.Position));
  data.Rotation = to.Rotation * glm::inverse(from.Rotation) * data.Rotation;
  for (const auto& child : data.ChildrenData) Carry(*child, from, to);
}
}  // namespace RecordTree
