#pragma once
// AssetDeliveryService: fetches the packs in which a store delivers parts of the game, and opens the bundles in them.
//
//   const Ref<AssetDeliveryService> delivery = CoreServices::Get<AssetDeliveryService>();
//   delivery->GetAssetBundleAsync("stickers", "stickers_assets_all.bundle", [this](Ref<AssetBundle> bundle) { ... });
//
// Assets of the catalogue need none of this: their bundle's provider asks by itself (asset_bundle_providers.h).
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "assets/packs.h"
#include "game/content/delivery/asset_delivery_configuration.h"
#include "game/content/delivery/asset_delivery_location.h"
#include "loop/routine.h"
#include "scene/component.h"

class AssetDeliveryService : public Component {
 public:
  using OnLoaded = std::function<void(Ref<AssetBundle> bundle)>;  // empty if that failed

  Routine DownloadAssetPacks();  // all that the start needs; ends whatever fails
  // Fetches the pack if it is not on the device.
  void GetAssetBundleAsync(std::string pack, std::string bundle, OnLoaded onLoaded);
  // Inside the call, from a pack that is on the device. Empty, and an error in the log, if it is not.
  Ref<AssetBundle> GetAssetBundle(const std::string& pack, const std::string& bundle);
  bool IsAssetPack(const AssetDeliveryLocation& location) const;
  bool IsNamedAssetPack(std::string_view path) const;  // whether there is a pack of the name that this file has

 protected:
  void OnWake() override;  // publishes itself

 private:
  Routine DownloadRequiredPacks(std::vector<std::string> packs);
  Routine LoadBundle(std::string pack, std::string bundle, OnLoaded onLoaded);

  AssetDeliveryConfiguration _configuration;
  std::map<std::string, std::shared_ptr<PackRequest>> _assetLocations;  // by pack, also those that failed
};
