#pragma once
// TelemetryService: the way to one service outside the game that wants to know what happens.
//
//   class AmplitudeTelemetryService : public TelemetryService { ... };
//   TelemetryServiceManager::Add(std::make_unique<AmplitudeTelemetryService>());
//
// Until its client runs it is disabled, and events wait in its queue.
#include <optional>
#include <queue>
#include <string>
#include <vector>

#include "game/telemetry/vantor_telemetry.h"

class TelemetryService : public Object {
 public:
  virtual void Initialize();  // once, when it is registered

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled) { _isEnabled = isEnabled; }

  virtual bool CanLogEvent(const std::string& eventName) const = 0;  // whether it wants this one
  virtual void LogEvent(const std::string& eventName, const TelemetryParameters& parameters) = 0;

  virtual void StartTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {}
  virtual void EndTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {}

  // The queue of the start holds the first 21 events; later ones are lost.
  bool CanQueueEvents() const { return _queuedEvents.has_value(); }
  void QueueEvent(const std::string& eventName, const TelemetryParameters& parameters);
  void LogInitEvents();  // logs what waits and closes the queue; from now on it also takes what saving reports

  virtual void SetUserProperty(const std::string& key, const std::string& value) = 0;
  virtual void RemoveUserProperty(const std::string& key) = 0;
  virtual void UpdateUserProperties() = 0;  // hands the set to the client
  virtual void AddUserProperty(const std::string& key, const TelemetryParameters& parameters) = 0;
  virtual void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters) = 0;

 private:
  bool _isEnabled = true;
  std::optional<std::queue<TelemetryEvent>> _queuedEvents{std::in_place};
};
