/*
 * Reads the network's settings out of JSON and adds the packages named there to the table of known
 * ones. That table is shared, not held by the configuration: a load only adds or replaces entries,
 * and those of an earlier load stay.
 */
#include "game/promotion/network/network_configuration.h"

#include "device/host.h"
#include "game/core/project/project_settings.h"
#include "game/promotion/network/installed_apps.h"
#include "game/serialization/json/typed_reads.h"

std::string NetworkContentServer() {
  std::string server = Host::Current().Settings.Get("content_server");
  if (server.ends_with('/')) server.pop_back();
  return server;
}

// Empty until a load has found any values. The empty map is static because a reference to it is
// returned.
const ValueMap& VantorNetworkConfiguration::PackageIdMap() const {
  static const ValueMap none;
  return _hasPackages ? VantorStudiosAndroidPackageIds::DefaultPackageMapping() : none;
}

std::string VantorNetworkConfiguration::CampaignTokenPrefix() {
  return "VN_" + VantorProjectSettings::ProjectShortCode();
}

void VantorNetworkConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  // An empty file leaves the fields as they were and the packages hidden.
  if (values.empty()) return;
  ProviderToken = GetValue(values, "ProviderToken", "");
  BaseUri = GetValue(values, "BaseURI", NetworkContentServer() + "/prod/{0}");
  ResumeLaunchInterval = GetValue(values, "ResumeLaunchInterval", 3600.0);
  _hasPackages = true;
  for (const auto& [package, app] : GetValue<ValueMap>(values, "PackageIdMap")) {
    // Get gives null where the value is no string, so {"org.five": 5} is passed over, as are empty
    // names and codes.
    const std::string *id = package.Get<std::string>(), *code = app.Get<std::string>();
    if (id && code && !id->empty() && !code->empty())
      VantorStudiosAndroidPackageIds::DefaultPackageMapping().Set(*id, *code);
  }
}
