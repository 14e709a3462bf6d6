#pragma once
// Which packs there are, and how each comes to the device: two lists that the build makes from packing.json.
#include <string>
#include <string_view>
#include <vector>

enum class BundleMode { DoNotPackage = 0, InstallTime = 1, FastFollow = 2, OnDemand = 3 };

struct AssetDeliveryConfiguration {
  static constexpr const char* AssetPackConfigPath = "Configs/PlayAssetPackConfig";
  static constexpr const char* AddressedConfigPath = "Configs/AddressedGroups";

  struct AssetPack {
    std::string Name;
    BundleMode Mode;
  };
  std::vector<AssetPack> AssetPacks;
  std::vector<std::string> AddressedGroups;  // of the catalogue, whose bundles lie in packs; in small letters

  static AssetDeliveryConfiguration Load();

  std::vector<std::string> GetPacksOfDeliveryMode(BundleMode mode) const;
  bool IsAddressedGroup(std::string_view group) const;  // exactly this name
};
