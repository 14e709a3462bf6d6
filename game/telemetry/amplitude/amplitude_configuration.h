#pragma once
// The settings "Amplitude": whether the analytics client runs, what it is told to leave alone, and which events pass.
#include <map>
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"

class AmplitudeConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Amplitude"; }

  bool Enabled = false;                           // whether the client may start
  bool TelemetryEnabled = false;                  // whether events are sent then
  std::vector<std::string> TelemetryWhitelist{};  // the only events that are sent: none if it is empty
  std::vector<std::string> TelemetryBlacklist{};  // and of those, not these

  std::string ApiKey, InternalDevApiKey, ServerUrlOverride;  // the second for the studio's own devices
  bool DebugLogging = false, TrackSessionEvents = false, UseId = false;
  // What the client must not look at. A name that content leaves out keeps its value.
  std::map<std::string, bool> TrackingOptions = {
      {"disableRegion", true},    {"disableCity", true}, {"disableLatLng", true}, {"disableIDFA", true},
      {"disableIPAddress", true}, {"disableDMA", true},  {"disableADID", true},   {"disableCarrier", true}};

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};
