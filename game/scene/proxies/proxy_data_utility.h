#pragma once
// ProxyDataUtility: changes the records of things that are not loaded, or not even there.
//
//   if (auto doll = ProxyDataUtility::ReadData<CharacterProxyData>(id)) {
//     doll->Position = door;
//     ProxyDataUtility::WriteData(id, *doll);
//   }
//
// What is written is on disk after the store's next commit.
#include <memory>

#include "game/scene/proxies/object_proxy_data.h"

namespace ProxyDataUtility {
// None: no file, or a record of another class.
std::shared_ptr<ObjectProxyData> ReadData(const SerializableGuid& id);
template <class T>
std::shared_ptr<T> ReadData(const SerializableGuid& id) {
  return std::dynamic_pointer_cast<T>(ReadData(id));
}
void WriteData(const SerializableGuid& id, const ObjectProxyData& data);  // with its children

// Takes a thing off the one that it stands on: a living one, or one in the other's file.
void RemoveDescendant(const SerializableGuid& parent, const SerializableGuid& child);
bool RemoveDescendant(ObjectProxyData& data, const SerializableGuid& child);  // from anywhere below

std::optional<std::string> TryGetActiveStageGuid();
}  // namespace ProxyDataUtility
