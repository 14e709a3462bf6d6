#pragma once
// VantorTelemetry: where the whole game reports what happens.
//
//   VantorTelemetry::LogEvent("RoomEnter", {{"room", "Kitchen"}});
//   VantorTelemetry::SetUserProperty("THEME", theme);
//
// What is reported goes to the services that are active (telemetry_service_manager.h); an event that none of them lists
// is dropped.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "object/event.h"

class VantorTelemetryWrapperConfiguration;

using TelemetryParameters = std::map<std::string, std::string>;

struct TelemetryEvent {
  std::string EventName;
  bool IsUniqueEvent = false;  // in a context it takes the place of all earlier ones
  TelemetryParameters Parameters{};
};

// What a screen collects while it is open.
struct TelemetryContext {
  std::string ContextName;
  bool TrackTelemetry = false;
  std::vector<TelemetryEvent> Events{};  // are logged when it ends

  void AddEvent(TelemetryEvent event);
  void LogEvents() const;
};

// Listeners, for tools that show what is reported. They are told of everything, whoever takes it.
class IEventHandler {
 public:
  virtual ~IEventHandler() = default;
  virtual void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) = 0;
};
class ISavedEventHandler {
 public:
  virtual ~ISavedEventHandler() = default;
  virtual void OnEventLoaded(const std::string& name) = 0;  // a name that an earlier run has collected
};
class ITimedEventHandler {
 public:
  virtual ~ITimedEventHandler() = default;
  virtual void OnTimedEventStarted(const std::string& name, const TelemetryParameters& parameters) = 0;
  virtual void OnTimedEventEnded(const std::string& name, const TelemetryParameters& parameters) = 0;
};
class IUserPropertyHandler {
 public:
  virtual ~IUserPropertyHandler() = default;
  virtual void OnUserPropertyUpdated(const std::string& name, const std::string& value) = 0;
  virtual void OnUserPropertyUpdated(const std::string& name, const TelemetryParameters& parameters) = 0;
};

namespace VantorTelemetry {
void Initialize();  // at start-up, and again with each new configuration

// No flag opens a service's list: ignoreWhitelist is only noted beside the collected name.
void LogEvent(std::string eventName, const TelemetryParameters& parameters = {}, bool ignoreWhitelist = false);
void LogEvent(const TelemetryEvent& event, bool ignoreWhitelist = false);
void LogDebug(const std::string& typeName, TelemetryParameters parameters = {});  // the event "DEBUG" with a "TYPE"

// Every change sends the whole set: give several at once, and keep functions cheap.
void SetUserProperty(const std::string& key, std::string value);
void SetUserProperty(const std::string& key, std::function<std::string()> value);
void SetUserProperties(const TelemetryParameters& properties);
void AddUserProperty(const std::string& key, const TelemetryParameters& parameters);
void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters);
void UpdateUserProperties();  // sends the set again

// Marks for listeners; nobody measures the time between them.
void StartTimedEvent(const std::string& eventName, const TelemetryParameters& parameters = {});
void EndTimedEvent(const std::string& eventName, const TelemetryParameters& parameters = {});

void StartContext(TelemetryContext context);
void EndContext();
void ClearContext();
TelemetryContext* GetCurrentContext();  // null, and an error in the log, if none is open
std::string GetFullContext();           // "Dollhouse.Wardrobe."

// Who brought this player, once a service knows it.
extern Event<const std::string&> OnAttributionTokenReceived;

void AddEventHandler(Ref<IEventHandler> handler);
void AddSavedEventHandler(Ref<ISavedEventHandler> handler);
void AddTimedEventHandler(Ref<ITimedEventHandler> handler);
void AddUserPropertyHandler(Ref<IUserPropertyHandler> handler);

VantorTelemetryWrapperConfiguration& Configuration();  // loaded on first use
std::string AppName();                                 // in the player's language; "" while no language is known
int GetTotalEventCounts();                             // names collected so far
std::vector<std::pair<std::string, bool>> CollectedEventNames();  // each with the flag of its latest use
}  // namespace VantorTelemetry
