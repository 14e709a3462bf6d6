#pragma once
// TelemetryServiceManager: the services that hear of events, and the properties of the player that they share.
//
//   TelemetryServiceManager::SetUserProperty("theme", theme);              // as THEME, to all services
//
// The settings "Telemetry" name the active ones, which receive events: "Amplitude" is AmplitudeTelemetryService.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/telemetry/telemetry_service.h"

namespace TelemetryServiceManager {
TelemetryService& Add(std::unique_ptr<TelemetryService> service);  // replaces one of the same class
extern Event<Ref<TelemetryService>> ServiceAdded;
const std::vector<Ref<TelemetryService>>& ListOfServices();  // the active ones
std::vector<Ref<TelemetryService>> Registered();             // also those that are not active
template <class T>
Ref<T> GetService() {
  for (const Ref<TelemetryService>& service : Registered())
    if (const Ref<T> found = service.As<T>()) return found;
  return {};
}
void DestroyService(Ref<TelemetryService> service);
void UpdateActiveServices(const std::vector<std::string>& activeServices, bool useAllServices);

// Keys are kept in capitals. A fixed value hides a function of the same key.
void SetUserProperty(std::string_view key, std::string value);
void SetUserProperty(std::string_view key, std::function<std::string()> value);
void SetUserProperties(const TelemetryParameters& properties);
void RemoveUserProperty(std::string_view key);
void ClearAll();  // forgets the properties; services keep what they were given
void ClearDynamic();
void ClearStatic();
std::optional<std::string> GetUserProperty(std::string_view key);
TelemetryParameters UserProperties();  // all, functions evaluated now
void UpdateUserProperties();           // gives them to every registered service

void AddUserProperty(const std::string& key, const TelemetryParameters& parameters);
void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters);
}  // namespace TelemetryServiceManager
