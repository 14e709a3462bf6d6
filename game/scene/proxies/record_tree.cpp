#include "game/scene/proxies/record_tree.h"

#include <algorithm>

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

void Carry(ObjectProxyData& data, const Pose& from, const Pose& to) {
  data.Position = to.ToWorld(from.ToLocal(data.Position));
  data.Rotation = to.Rotation * glm::inverse(from.Rotation) * data.Rotation;
  for (const auto& child : data.ChildrenData) Carry(*child, from, to);
}
}  // namespace RecordTree
