#pragma once
// AmplitudeTelemetryService: hands events and the player's properties to the device's analytics client.
#include "game/telemetry/telemetry_service.h"
#include "object/value.h"

class AmplitudeTelemetryService : public TelemetryService {
 public:
  void Initialize() override;  // stays disabled until the client has started

  bool CanLogEvent(const std::string& eventName) const override;
  void LogEvent(const std::string& eventName, const TelemetryParameters& parameters) override;

  void SetUserProperty(const std::string& key, const std::string& value) override;
  void RemoveUserProperty(const std::string& key) override;
  void UpdateUserProperties() override;
  void AddUserProperty(const std::string& key, const TelemetryParameters& parameters) override;
  void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters) override;

 private:
  ValueMap _userProperties;
  bool _haveChanged = true;  // since the client got them
};
