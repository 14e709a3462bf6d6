/*
 * Copies the analytics settings out of JSON into the fields that the wrapper and the service read.
 */
#include "game/telemetry/amplitude/amplitude_configuration.h"

#include "game/serialization/json/typed_reads.h"

void AmplitudeConfiguration::LoadFromJsonFile(const JsonFile& json) {
  Enabled = json.GetBoolValue("Enabled");
  TelemetryEnabled = json.GetBoolValue("TelemetryEnabled");
  TelemetryWhitelist = GetValue(json.Values(), "TelemetryWhitelist", std::vector<std::string>());
  TelemetryBlacklist = GetValue(json.Values(), "TelemetryBlacklist", std::vector<std::string>());
  ApiKey = json.GetStringValue("ApiKey");
  InternalDevApiKey = json.GetStringValue("InternalDevApiKey");
  ServerUrlOverride = json.GetStringValue("ServerUrlOverride");
  DebugLogging = json.GetBoolValue("DebugLogging");
  TrackSessionEvents = json.GetBoolValue("TrackSession");
  // Content that leaves out UseID switches it on, although the field itself starts as false before
  // a load.
  UseId = json.GetBoolValue("UseID", true);
  for (const auto& [key, value] : GetValue(json.Values(), "TrackingOptions", ValueMap())) {
    const std::string* name = key.Get<std::string>();
    // A value that cannot be converted counts as false, which lifts that restriction instead of
    // keeping its preset true.
    if (name && !name->empty()) TrackingOptions[*name] = ConvertValue<bool>(value).value_or(false);
  }
}
