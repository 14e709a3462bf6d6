#pragma once
// Names a placed object and the template that stands for it until its record is read.
#include <optional>
#include <vector>

#include "assets/asset.h"
#include "assets/asset_ref.h"
#include "game/scene/proxies/serializable_guid.h"

struct ProxyDescriptor {
  std::optional<SerializableGuid> ID;
  AssetRef<> PrefabReference;

  friend bool operator==(const ProxyDescriptor& a, const ProxyDescriptor& b) { return a.ID == b.ID; }
};

// The objects that stand in one layer of a stage: what the layer's file holds.
struct ProxyDescriptorList {
  std::optional<std::vector<ProxyDescriptor>> Items = std::vector<ProxyDescriptor>();

  int Count() const { return Items ? int(Items->size()) : 0; }
  void Add(const ProxyDescriptor& descriptor);  // unless it has no ID, or one that is listed
  bool Remove(const ProxyDescriptor& descriptor);
  const ProxyDescriptor* TryGetByID(const SerializableGuid& id) const;  // null: not listed

  static std::string GetFilePath(std::string_view layerGuid);  // in the RecordStore
};
