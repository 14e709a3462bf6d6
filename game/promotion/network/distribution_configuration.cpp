/*
 * Decides whether an app may be shown in a country, by way of its brand. The configuration holds
 * two tables, app to brand and brand to blocked countries, and the utility keeps one such
 * configuration for the session. LoadConfiguration passes both new content and a server error on
 * through one event, so listeners learn in either case that waiting is over.
 */
#include "game/promotion/network/distribution_configuration.h"

#include "game/persistence/data_server/data_server_client.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"

// Blocks only what is listed: an app without a brand, or a brand without an entry, is available.
// If "PUD" belongs to brand "A" and "A" is blocked in "DE", then "DE" gives false and "FR" true.
bool VantorNetworkDistributionConfiguration::IsAppAvailable(const std::string& app, const std::string& country) const {
  const auto brand = _appBrands.find(app);
  if (brand == _appBrands.end() || brand->second.empty()) return true;
  const auto blocked = _brandBlocked.find(brand->second);
  return blocked == _brandBlocked.end() || !blocked->second.contains(country);
}

void VantorNetworkDistributionConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  // Each table is replaced as a whole, but only if its key is there; content with one key leaves
  // the other table alone.
  if (values.Find("APP_BRANDS")) {
    _appBrands.clear();
    for (const auto& [app, brand] : GetValue<ValueMap>(values, "APP_BRANDS"))
      if (app.Get<std::string>() && brand.Get<std::string>())
        _appBrands[*app.Get<std::string>()] = *brand.Get<std::string>();
  }
  if (values.Find("BRAND_BLOCKED")) {
    _brandBlocked.clear();
    for (const auto& [brand, countries] : GetValue<ValueMap>(values, "BRAND_BLOCKED")) {
      // Countries that cannot be read as a list of texts leave the brand without an entry, and so
      // not blocked.
      const auto names = ConvertValue<std::vector<std::string>>(countries);
      if (brand.Get<std::string>() && names)
        _brandBlocked[*brand.Get<std::string>()] = std::set(names->begin(), names->end());
    }
  }
}

namespace VantorNetworkDistributionUtility {
Event<Ref<DynamicConfiguration>> Updated;

namespace {
Handle<VantorNetworkDistributionConfiguration> s_configuration;
const SessionReset s_distributionReset([] {
  s_configuration = nullptr;
  Updated.Clear();
});
}  // namespace

void LoadConfiguration() {
  // Also true after a server error, so within a session there is no second attempt from here.
  if (s_configuration) return;
  s_configuration = DynamicConfiguration::Create<VantorNetworkDistributionConfiguration>();
  const auto relay = [](Ref<DynamicConfiguration> configuration) { Updated(configuration); };
  s_configuration->Updated.Add(s_configuration.Get(), relay);
  s_configuration->OnDataServerError.Add(s_configuration.Get(), relay);
  // Last, so that an answer inside the call already finds the listeners and s_configuration.
  s_configuration->Load();
}

bool IsAppAvailable(const std::string& app) {
  return !s_configuration || s_configuration->IsAppAvailable(app, DataServerClient::ClientCountryCode());
}
}  // namespace VantorNetworkDistributionUtility
