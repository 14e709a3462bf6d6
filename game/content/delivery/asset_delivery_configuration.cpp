#include "game/content/delivery/asset_delivery_configuration.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/data_asset.h"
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
  const Handle<DataAsset> plan = Packaged::Find<DataAsset>("packing");
  if (!plan) return configuration;
  for (const Value& entry : GetValue<ValueList>(VantorJson::HashtableFromJson(plan->Text()), "Packs")) {
    const ValueMap pack = ConvertValue<ValueMap>(entry).value_or(ValueMap());
    const std::string name = GetValue(pack, "Name", "");
    configuration.AssetPacks.push_back({name, GetValue(pack, "Delivery", BundleMode::InstallTime)});
    for (std::string group : GetValue<std::vector<std::string>>(pack, "Groups")) {
      std::transform(group.begin(), group.end(), group.begin(), [](char c) { return char(std::tolower(c)); });
      configuration.AddressedGroups.push_back(std::move(group));
    }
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
