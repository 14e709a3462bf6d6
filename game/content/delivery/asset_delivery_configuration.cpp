#include "game/content/delivery/asset_delivery_configuration.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "game/core/values/letter_case.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "object/log.h"
#include "object/type.h"

TYPE(BundleMode, "Vantor.AssetDelivery.BundleMode") {
  type.Member("DoNotPackage", BundleMode::DoNotPackage);
  type.Member("InstallTime", BundleMode::InstallTime);
  type.Member("FastFollow", BundleMode::FastFollow);
  type.Member("OnDemand", BundleMode::OnDemand);
}

AssetDeliveryConfiguration AssetDeliveryConfiguration::Load() {
  AssetDeliveryConfiguration configuration;
  if (const Handle<DataAsset> text = Packaged::Find<DataAsset>(AssetPackConfigPath)) {
    const auto table = VantorJson::HashtableFromJson(text->Text());
    for (const char* list : {"assetBundles", "assetPacks"})
      for (const Value& entry : GetValue<ValueList>(table, list))
        if (const ValueMap* pack = entry.Get<ValueMap>())
          configuration.AssetPacks.push_back(
              {GetValue(*pack, "name", ""), GetValue(*pack, "deliveryMode", BundleMode::InstallTime)});
  }
  if (const Handle<DataAsset> text = Packaged::Find<DataAsset>(AddressedConfigPath)) {
    const auto groups = ConvertValue<std::vector<std::string>>(VantorJson::JSONDecode(text->Text()));
    for (const std::string& group : groups.value_or(std::vector<std::string>()))
      configuration.AddressedGroups.push_back(ToLowerInvariant(group));
  }
  return configuration;
}

std::vector<std::string> AssetDeliveryConfiguration::GetPacksOfDeliveryMode(BundleMode mode) const {
  std::vector<std::string> names;
  for (const AssetPack& pack : AssetPacks)
    if (pack.Mode == mode) names.push_back(pack.Name);
  return names;
}

bool AssetDeliveryConfiguration::IsAddressedGroup(std::string_view group) const {
  return std::find(AddressedGroups.begin(), AddressedGroups.end(), group) != AddressedGroups.end();
}
