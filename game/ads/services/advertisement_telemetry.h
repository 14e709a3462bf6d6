#pragma once
// What is reported about advertisements, each in two forms: one whose name says all, and one with parameters.
//
//   "ADIMPRESSION.INTERSTITIAL.RETURNWORLDMAP.CROSSPROMO"
//   "ADIMPRESSION" with ad_type=INTERSTITIAL, provider=CROSSPROMO, location_name=ReturnWorldMap
#include "game/ads/configurations/ad_config.h"
#include "game/telemetry/vantor_telemetry.h"

namespace AdvertisementTelemetry {
TelemetryEvent Plain(const std::string& name, const AdConfig::AdEntry& entry, const std::string& service);
TelemetryEvent WithMediation(const std::string& name, const AdConfig::AdEntry& entry, const std::string& service,
                             const std::string& duration = {});

// One more was seen; the player's properties say how many, also those of earlier runs.
void SaveAdCount(AdConfig::AdType type);
}  // namespace AdvertisementTelemetry
