#include "game/ads/configurations/advertisement_helper_configuration.h"

#include <algorithm>
#include <map>

#include "data/text.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/serialization/json/typed_reads.h"
#include "object/log.h"

TYPE(WarningViewAction, "Vantor.Network.AdvertisementAdConfig.eWarningViewAction") {
  using enum WarningViewAction;
  type.Member("NONE", NONE);
  type.Member("AGE_GATE", AGE_GATE);
  type.Member("MESSAGE_BOX", MESSAGE_BOX);
  type.Member("MESSAGE_BOX_AGE_GATE", MESSAGE_BOX_AGE_GATE);
  type.Member("AGE_GATE_MESSAGE_BOX", AGE_GATE_MESSAGE_BOX);
}
TYPE(AdPriorityType, "Vantor.Network.AdvertisementHelperConfiguration.PriorityType") {
  type.Member("NONE", AdPriorityType::NONE);
  type.Member("CYCLE", AdPriorityType::CYCLE);
  type.Member("WATERFALL", AdPriorityType::WATERFALL);
}

namespace {
using Texts = std::vector<std::string>;

Texts InCapitals(Texts names) {
  for (std::string& name : names) name = Upper(name);
  return names;
}

ConditionalRule ReadRule(const Value& item) {
  ConditionalRule rule;
  const ValueMap* table = item.Get<ValueMap>();
  if (!table) return rule;
  for (const auto& [key, names] : {std::pair{"LocationsCheckedForCondition", &rule.LocationsCheckedForCondition},
                                   {"SkipDisplayForTheseLocations", &rule.SkipDisplayForTheseLocations}})
    *names = GetValue(*table, key, *names);
  if (table->Find("ServicesToCheck"))
    rule.ServicesToCheck = InCapitals(GetValue(*table, "ServicesToCheck", rule.ServicesToCheck));
  return rule;
}

// By the number of the game's starts: what stands at the highest one that has been reached.
std::optional<int32_t> CooldownFor(const ValueMap& intervals, int launches) {
  std::map<int32_t, int32_t> secondsByLaunch;
  for (const auto& [launch, seconds] : intervals)
    secondsByLaunch[ConvertValue<int32_t>(launch).value_or(0)] = ConvertValue<int32_t>(seconds).value_or(0);
  const auto next = secondsByLaunch.upper_bound(launches);
  if (next == secondsByLaunch.begin()) return std::nullopt;
  return std::prev(next)->second;
}
}  // namespace

Texts AdvertisementHelperConfiguration::DefaultDisabledLocations() {
  return {"Parent", "Generic_AllTabs", "Generic_Settings", "Generic_StoreBanner", "Generic_Store", "Generic_FAQ"};
}

Texts AdvertisementHelperConfiguration::CountriesFilteredByAction(std::string_view action) const {
  const ValueMap filter = GetValue(_filterActions, action, ValueMap());
  return GetValue(filter, "Countries", Texts());
}

void AdvertisementHelperConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  if (values.empty()) return;
  Enabled = GetValue(values, "Enabled", false);
  const int launches = VantorNetworkService::IsReady() ? VantorNetworkService::UserTelemetry().TotalNbLaunch : 0;
  const ValueMap intervals = GetValue(values, "CooldownIntervals", ValueMap{{"1", 60}});
  SecondsBetweenInterstitials = CooldownFor(intervals, launches).value_or(SecondsBetweenInterstitials);
  constexpr int64_t Year = 365 * 24 * 3600;
  TimedAdInterval = int32_t(
      std::clamp(int64_t(GetValue(values, "BaseTimedAdCooldown", 60)) + SecondsBetweenInterstitials, int64_t(0), Year));

  AdvertisementWarningEnabled = GetValue(values, "AdvertisementWarningEnabled", false);
  ChallengeType = GetValue(values, "ChallengeType", AgeGateChallengeType::Default);
  ExitOnAdvertisementAgeGateFail = GetValue(values, "ExitOnAdvertisementAgeGateFail", false);
  RemoveAdvertisementOnAgeGateFail = GetValue(values, "RemoveAdvertisementOnAgeGateFail", false);
  RemoveAdsBannerOverrideKey = GetValue(values, "RemoveAdsBannerOverrideKey", "");
  AdvertisementWarningShowOnce = GetValue(values, "AdvertisementWarningShowOnce", false);
  AdvertisementWarningFrequency = GetValue(values, "AdvertisementWarningFrequency", 1);
  WarningViewAction = GetValue(values, "WarningViewAction", ::WarningViewAction::NONE);
  AdulthoodAge = GetValue(values, "AdulthoodAge", 14);
  IntroAdvertisementTimeOutTime = std::clamp(GetValue(values, "IntroAdvertisementTimeOutTime", 5), 0, 60);
  CanToggleAdvertisement = GetValue(values, "CanToggleAdvertisement", false);

  AdServices = InCapitals(GetValue(values, "ListOfAdServices", Texts{"DefaultService"}));
  for (std::string& name : AdServices) {
    if (name != "VANTORNETWORKHUB") continue;
    name = "CROSSPROMO";
    Log::Error(
        "Please check ListOfAdServices and change VantorNetworkHub to CrossPromo inside AdvertisementHelper.json");
  }
  PriorityType =
      TryParse<AdPriorityType>(GetValue(values, "PriorityType", "WATERFALL"), true).value_or(AdPriorityType::WATERFALL);
  ListOfDisabledLocations = GetValue(values, "ListOfDisabledLocations", DefaultDisabledLocations());
  ListOfEnabledTelemetryLocations = GetValue(values, "ListOfEnabledTelemetryLocations", Texts());
  _filterActions = GetValue(values, "FilterActions", ValueMap());

  const ValueList rules = GetValue(values, "ConditionalLocations", ValueList());
  if (rules.empty()) return;
  ConditionalLocations.clear();
  for (const Value& item : rules) ConditionalLocations.push_back(ReadRule(item));
}
