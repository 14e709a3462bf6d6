/*
 * Edits saved records directly in the RecordStore, without making the objects they describe.
 * Reading gives a tree of records, removal searches that tree in memory, and the changed tree goes
 * back under the same path. A living child is detached instead, and no file is touched here.
 */
#include "game/scene/proxies/proxy_data_utility.h"

#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"

namespace ProxyDataUtility {
std::shared_ptr<ObjectProxyData> ReadData(const SerializableGuid& id) {
  const std::optional<Bytes> file = RecordStore::Read(ObjectProxyData::GetFilePath(id));
  return file ? ObjectProxyData::Deserialize(*file) : nullptr;
}

void WriteData(const SerializableGuid& id, const ObjectProxyData& data) {
  RecordStore::Put(ObjectProxyData::GetFilePath(id), ObjectProxyData::Serialize(data));
}

void RemoveDescendant(const SerializableGuid& parent, const SerializableGuid& child) {
  if (const Ref<ObjectProxy> living = ObjectProxy::TryGetInstance(child)) return living->SetParent({});
  const std::shared_ptr<ObjectProxyData> data = ReadData(parent);
  // Writes only after a hit, so a missing file or an absent child leaves the store as it was.
  if (data && RemoveDescendant(*data, child)) WriteData(parent, *data);
}

bool RemoveDescendant(ObjectProxyData& data, const SerializableGuid& child) {
  for (size_t i = 0; i < data.ChildrenData.size(); ++i) {
    if (data.ChildrenData[i]->ID != child) {
      // Searches below this child before trying its next sibling, and stops at the first hit.
      if (RemoveDescendant(*data.ChildrenData[i], child)) return true;
      continue;
    }
    data.ChildrenData.erase(data.ChildrenData.begin() + ptrdiff_t(i));
    // Not at the same place: in a damaged file others lack their record.
    std::erase_if(*data.Children, [&](const ProxyDescriptor& thing) { return thing.ID == child; });
    return true;
  }
  return false;
}

std::optional<std::string> TryGetActiveStageGuid() {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStage> stage = theatre ? theatre->ActiveStage() : nullptr;
  // No theatre, no active stage and an empty GUID all give nullopt.
  return stage && !stage->Guid().empty() ? std::optional(stage->Guid()) : std::nullopt;
}
}  // namespace ProxyDataUtility
