#pragma once
// Names a placed object and the template that stands for it until its record is read.
#include <optional>
#include <vector>

#include "assets/asset.h"
#include "assets/asset_ref.h"
#include "game/scene/serializable_guid.h"

struct ProxyDescriptor {
  std::optional<SerializableGuid> ID;
  AssetRef<> PrefabReference;

  friend bool operator==(const ProxyDescriptor& a, const ProxyDescriptor& b) { return a.ID == b.ID; }
};

// The objects that stand in one layer of a stage: what the layer's file holds.
struct ProxyDescriptorList {
  std::optional<std::vector<ProxyDescriptor>> Items = std::vector<ProxyDescriptor>();
};
