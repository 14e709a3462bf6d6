#pragma once
// VantorTelemetry: where the whole game reports what happens.
//
//   VantorTelemetry::LogEvent("RoomEnter", {{"room", "Kitchen"}});
//   VantorTelemetry::SetUserProperty("THEME", theme);
//
// What is reported goes to the services that are active; an event that none of them lists is dropped.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "object/event.h"

using TelemetryParameters = std::map<std::string, std::string>;

class IEventHandler {
 public:
  virtual ~IEventHandler() = default;
  virtual void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) = 0;
};

// What a screen collects while it is open.
struct TelemetryContext {
  std::string ContextName;
  bool TrackTelemetry = false;
};

namespace VantorTelemetry {
void LogEvent(std::string eventName, const TelemetryParameters& parameters = {}, bool ignoreWhitelist = false);
void LogDebug(const std::string& typeName, TelemetryParameters parameters = {});  // the event "DEBUG" with a "TYPE"

// Every change sends the whole set: give several at once, and keep functions cheap.
void SetUserProperty(const std::string& key, std::string value);
void SetUserProperty(const std::string& key, std::function<std::string()> value);
void SetUserProperties(const TelemetryParameters& properties);

void StartTimedEvent(const std::string& eventName, const TelemetryParameters& parameters = {});
void EndTimedEvent(const std::string& eventName, const TelemetryParameters& parameters = {});

void StartContext(TelemetryContext context);
void EndContext();
void ClearContext();
const TelemetryContext* GetCurrentContext();  // null, and an error in the log, if none is open
std::string GetFullContext();                 // "Dollhouse.Wardrobe."

void AddEventHandler(Ref<IEventHandler> handler);  // is told of every event, whoever takes it
}  // namespace VantorTelemetry
