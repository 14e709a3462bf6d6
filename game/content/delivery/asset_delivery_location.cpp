#include "game/content/delivery/asset_delivery_location.h"

#include <algorithm>

#include "data/text.h"

namespace {
constexpr const char* Separators = "/\\";

// "menus" of "menus_assets_all.bundle" and "menus_scenes_all.bundle": up to the later of the two endings.
std::string GroupOf(std::string_view key) {
  const std::string capitals = Upper(key);
  size_t end = 0;
  for (const char* suffix : {"_ASSETS", "_SCENES"})
    if (const size_t found = capitals.find(suffix); found != capitals.npos) end = std::max(end, found);
  const std::string_view group = key.substr(0, end);
  return std::string(group.substr(group.find_last_of(Separators) + 1));
}
}  // namespace

AssetDeliveryLocation::AssetDeliveryLocation(std::string internalId, std::string_view primaryKey)
    : InternalId(std::move(internalId)) {
  const size_t fileStart = InternalId.find_last_of(Separators) + 1;
  const std::string group = GroupOf(primaryKey), file = InternalId.substr(fileStart);
  if (group.empty() || fileStart < 2 || !file.starts_with(group)) return;
  const std::string folder = InternalId.substr(0, fileStart - 1);
  AddressedGroupName = group;
  AssetPackFolderName = folder.substr(folder.find_last_of(Separators) + 1);
  BundleLocationInAssetPack = file;
}
