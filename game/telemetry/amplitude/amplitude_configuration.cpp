#include "game/telemetry/amplitude/amplitude_configuration.h"

#include "device/host.h"
#include "game/serialization/json/typed_reads.h"

void AmplitudeConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const BuildSettings& settings = Host::Current().Settings;
  Enabled = json.GetBoolValue("Enabled");
  TelemetryEnabled = json.GetBoolValue("TelemetryEnabled");
  TelemetryWhitelist = GetValue(json.Values(), "TelemetryWhitelist", std::vector<std::string>());
  TelemetryBlacklist = GetValue(json.Values(), "TelemetryBlacklist", std::vector<std::string>());
  ApiKey = json.GetStringValue("ApiKey", settings.Get("analytics_key"));
  InternalDevApiKey = json.GetStringValue("InternalDevApiKey", settings.Get("analytics_staff_key"));
  ServerUrlOverride = json.GetStringValue("ServerUrlOverride", settings.Get("analytics_server"));
  DebugLogging = json.GetBoolValue("DebugLogging");
  TrackSessionEvents = json.GetBoolValue("TrackSession");
  UseId = json.GetBoolValue("UseID", true);
  for (const auto& [key, value] : GetValue(json.Values(), "TrackingOptions", ValueMap())) {
    const std::string* name = key.Get<std::string>();
    if (name && !name->empty()) TrackingOptions[*name] = ConvertValue<bool>(value).value_or(false);
  }
}
