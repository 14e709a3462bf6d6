#include "game/ads/configurations/ad_wrapper_configuration.h"

#include <algorithm>

#include "data/text.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/serialization/json/typed_reads.h"
#include "object/log.h"

void AdWrapperConfiguration::AddLocation(AdConfig::AdEntry entry) {
  if (std::ranges::find(_locations, entry.Location, &AdConfig::AdEntry::Location) == _locations.end())
    _locations.push_back(std::move(entry));
}

void AdWrapperConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  if (values.empty()) return;
  Enabled = GetValue(values, "Enabled", false);
  PreloadRequired = GetValue(values, "PreloadRequired", true);
  PreloadOnInitialize = GetValue(values, "PreloadOnInitialize", false);
  MinutesBeforeFirstAd = GetValue(values, "MinutesBeforeFirstAd", 0);
  SecondsBeforeFirstAdForSession = GetValue(values, "SecondsBeforeFirstAdForSession", 0);
  ShowExitGate = GetValue(values, "ShowExitGate", true);
  const bool isOldSpelling = !values.Find("InterstitialsFirstRun") && values.Find("IntersitialsFirstRun");
  InterstitialsFirstRun = GetValue(values, isOldSpelling ? "IntersitialsFirstRun" : "InterstitialsFirstRun", false);
  if (isOldSpelling)
    Log::Warning(
        "One of your AdWrapper configs is using the old, incorrect spelling of 'IntersitialsFirstRun'. Please correct "
        "it "
        "to 'InterstitialsFirstRun'.");
  AdHandlerWaitTime = GetValue(values, "AdHandlerWaitTime", 10);
  AdHandlerCleanupTimer = GetValue(values, "AdHandlerCleanupTimer", 30);
  if (values.Find("IgnoreTimeLocations"))
    IgnoreTimeLocations = GetValue(values, "IgnoreTimeLocations", std::vector<std::string>());

  const Value* locations = values.Find("Locations");
  if (!locations) return;
  if (locations->IsNone()) _locations = {AdConfig::AdEntry{}};
  const ValueList* list = locations->Get<ValueList>();
  if (!list) return;

  std::vector<std::string> stillCountries = GetValue(values, "ShowStaticInterstitialsOnly", std::vector<std::string>());
  for (std::string& country : stillCountries) country = Upper(country);
  const bool showsNoFilms =
      std::ranges::find(stillCountries, DataServerClient::ClientCountryCode()) != stillCountries.end();
  _locations.clear();
  for (const Value& item : *list) {
    const ValueMap* table = item.Get<ValueMap>();
    AdConfig::AdEntry& entry =
        _locations.emplace_back(table ? AdConfig::AdEntry::FromHashtable(*table) : AdConfig::AdEntry{});
    entry.ShowExitGate = ShowExitGate;
    entry.EntryPoint = "Interstitial";
    if (showsNoFilms) entry.Type = "Interstitial";
  }
}
