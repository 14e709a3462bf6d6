#include <algorithm>

#include "game/persistence/data_server/country_codes.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/filters/configuration_filter.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

namespace {
bool Contains(const ValueList& list, std::string_view text) {
  return std::any_of(list.begin(), list.end(), [&](const Value& element) {
    const std::string* held = element.Get<std::string>();
    return held && *held == text;
  });
}

// In one of "Countries", and there in one of "Regions" if it names any. "*" stands for all.
class RegionFilter : public ConfigurationFilter {
 protected:
  bool AreRequirementsMet(const ValueMap& entry) const override {
    const ValueList countries = GetValue<ValueList>(entry, "Countries"),
                    regions = GetValue<ValueList>(entry, "Regions");
    if (Contains(countries, CountryCodes::Wildcard)) return true;
    const std::string country = DataServerClient::ClientCountryCode();
    if (country == CountryCodes::Unknown || !Contains(countries, country)) return false;
    return regions.empty() || Contains(regions, CountryCodes::Wildcard) ||
           Contains(regions, DataServerClient::ClientRegionCode());
  }
};
}  // namespace

TYPE(RegionFilter, "Vantor.Configurations.Filters.RegionFilter") {}
