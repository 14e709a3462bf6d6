#pragma once
// Where a bundle lies, read from what the catalogue says: ".../packs/PACK/GROUP_assets_all.bundle".
#include <string>
#include <string_view>

struct AssetDeliveryLocation {
  AssetDeliveryLocation(std::string internalId, std::string_view primaryKey);

  std::string InternalId;
  std::string AddressedGroupName;         // all three are empty for a bundle whose name or place tells none
  std::string AssetPackFolderName;        // the pack
  std::string BundleLocationInAssetPack;  // the bundle's file in it
};
