/*
 * Turns an advertisement entry and the name of its service into a telemetry event, and keeps saved
 * counts of what was watched. Plain packs everything into the event's name and only reads the
 * secondary service, while WithMediation reads it and then clears it, so Plain has to be built
 * first where both are to name it.
 */
#include "game/ads/services/advertisement_telemetry.h"

#include "data/text.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"

namespace AdvertisementTelemetry {
namespace {
// Without a flow manager or a current view the report is still built, with an empty view name.
TelemetryParameters OfView() {
  const Ref<View> view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentView();
  return {{"view", view ? view->OwnObject().Name() : ""}, {"custom", "True"}};
}
}  // namespace

TelemetryEvent Plain(const std::string& name, const AdConfig::AdEntry& entry, const std::string& service) {
  const std::string& secondary = AdvertisementHelper::SecondaryAdService();
  return {name + "." + Upper(entry.Type) + "." + Upper(entry.Location) + "." + service +
              (secondary.empty() ? "" : "." + secondary),
          false, OfView()};
}

TelemetryEvent WithMediation(const std::string& name, const AdConfig::AdEntry& entry, const std::string& service,
                             const std::string& duration) {
  TelemetryEvent event{name, false, OfView()};
  event.Parameters["ad_type"] = Upper(entry.Type);
  const std::string secondary = AdvertisementHelper::SecondaryAdService();
  // With service FAIR and secondary GUEST, provider is GUEST and mediationService is FAIR; without
  // a secondary, provider is FAIR and mediationService is left out.
  event.Parameters["provider"] = secondary.empty() ? service : secondary;
  if (!secondary.empty()) event.Parameters["mediationService"] = service;
  AdvertisementHelper::SetSecondaryAdService("");
  event.Parameters["location_name"] = entry.Location;
  if (!duration.empty()) event.Parameters["duration"] = duration;
  return event;
}

void SaveAdCount(AdConfig::AdType type) {
  const char* key = type == AdConfig::AdType::Interstitial ? "INTERSTITIAL_WATCHED_COUNT"
                    : type == AdConfig::AdType::Video      ? "VIDEO_WATCHED_COUNT"
                    : type == AdConfig::AdType::Reward     ? "REWARD_WATCHED_COUNT"
                    : type == AdConfig::AdType::HubButton  ? "HUB_BUTTON_WATCHED_COUNT"
                                                           : nullptr;
  // A type without a counter changes no count, but the properties are still sent.
  if (!key) return VantorTelemetry::UpdateUserProperties();
  const int count = SaveManager::Instance().Load(key, 0) + 1;
  SaveManager::Instance().Save(key, count);
  VantorTelemetry::SetUserProperty(key, std::to_string(count));  // which sends them all
}
}  // namespace AdvertisementTelemetry
