/*
 * Turns away duplicate and missing IDs as things are added to a layer's list, and names the file
 * for it. Items without a value counts as an empty list until Add creates it.
 */
#include "game/scene/proxies/proxy_descriptor.h"

#include <algorithm>

const ProxyDescriptor* ProxyDescriptorList::TryGetByID(const SerializableGuid& id) const {
  if (!Items) return nullptr;
  const auto found = std::find_if(Items->begin(), Items->end(), [&](const auto& item) { return item.ID == id; });
  return found == Items->end() ? nullptr : &*found;
}

void ProxyDescriptorList::Add(const ProxyDescriptor& descriptor) {
  if (!descriptor.ID || TryGetByID(*descriptor.ID)) return;
  if (!Items) Items.emplace();
  Items->push_back(descriptor);
}

bool ProxyDescriptorList::Remove(const ProxyDescriptor& descriptor) {
  if (!Items) return false;
  // Equality looks at the ID alone, so a descriptor with another template still removes the entry.
  const auto found = std::find(Items->begin(), Items->end(), descriptor);
  if (found == Items->end()) return false;
  Items->erase(found);
  return true;
}

std::string ProxyDescriptorList::GetFilePath(std::string_view layerGuid) {
  return "ProxyDescriptorList/" + std::string(layerGuid) + ".bytes";
}
