#include "game/scene/theatre/layer_list.h"

#include "data/message_pack.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/proxy_descriptor.h"
#include "game/serialization/records.h"
#include "game/serialization/serializer.h"
#include "object/log.h"

std::optional<ProxyDescriptorList> ParseLayerList(const Bytes& file) {
  return MessagePackSerializer().FromBytes<ProxyDescriptorList>(file);
}

Bytes ToBytes(const ProxyDescriptorList& list) { return MessagePackSerializer().ToBytes(list); }

// The things that it still names.
static ProxyDescriptorList WhatIsLeftOf(const Bytes& damaged) {
  ProxyDescriptorList left;
  PackReader in(damaged);
  try {
    in.Map(), in.Text();
    for (uint32_t count = in.Array(); count; --count) {
      const size_t start = in.Position();
      in.Skip();
      try {
        const ByteView bytes = ByteView(damaged).subspan(start, in.Position() - start);
        const auto thing = MessagePackSerializer().FromBytes<ProxyDescriptor>(bytes);
        if (thing && thing->PrefabReference.HasKey()) left.Add(*thing);
      } catch (const Error&) {  // the others are named all the same
      }
    }
  } catch (const Error&) {  // here it is cut off
  }
  return left;
}

std::optional<ProxyDescriptorList> ReadLayerList(const std::string& name) {
  std::optional<Bytes> damaged;
  try {
    const std::optional<Bytes> file = RecordStore::Read(name);
    damaged = file ? file : RecordStore::Remains(name);
    if (file) return ParseLayerList(*file);
  } catch (const Error& error) {
    Log::Error(name + " is damaged: " + error.what());
  }
  std::optional<ProxyDescriptorList> list;
  try {
    if (const std::optional<Bytes> original = RecordStore::Replace(name)) list = ParseLayerList(*original);
  } catch (const Error& error) {
    Log::Error("The one that the room came with, too: " + std::string(error.what()));
  }
  if (!damaged) return list;
  if (!list) list.emplace();
  const ProxyDescriptorList left = WhatIsLeftOf(*damaged);
  for (const ProxyDescriptor& thing : *left.Items) list->Add(thing);
  RecordStore::Put(name, ToBytes(*list));
  return list;
}
