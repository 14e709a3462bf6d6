#include "game/scene/theatre/layer_list.h"

#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/proxy_descriptor.h"
#include "game/serialization/records.h"
#include "game/serialization/serializer.h"
#include "object/log.h"

std::optional<ProxyDescriptorList> ParseLayerList(const Bytes& file) {
  return MessagePackSerializer().FromBytes<ProxyDescriptorList>(file);
}

Bytes ToBytes(const ProxyDescriptorList& list) { return MessagePackSerializer().ToBytes(list); }

std::optional<ProxyDescriptorList> ReadLayerList(const std::string& name) {
  try {
    if (const std::optional<Bytes> file = RecordStore::Read(name)) return ParseLayerList(*file);
  } catch (const Error& error) {
    Log::Error(name + " is damaged: " + error.what());
  }
  const std::optional<Bytes> original = RecordStore::Replace(name);
  if (!original) return {};
  try {
    return ParseLayerList(*original);
  } catch (const Error& error) {
    Log::Error("The one that the room came with, too: " + std::string(error.what()));
    return {};
  }
}
