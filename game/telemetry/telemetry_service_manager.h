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
const std::vector<Ref<TelemetryService>>& ListOfServices();        // the active ones
void UpdateActiveServices(const std::vector<std::string>& activeServices, bool useAllServices);

// Keys are kept in capitals. A fixed value hides a function of the same key.
void SetUserProperty(std::string_view key, std::string value);
void SetUserProperty(std::string_view key, std::function<std::string()> value);
void SetUserProperties(const TelemetryParameters& properties);
void RemoveUserProperty(std::string_view key);
std::optional<std::string> GetUserProperty(std::string_view key);
TelemetryParameters UserProperties();  // all, functions evaluated now
void UpdateUserProperties();           // gives them to every registered service

void AddUserProperty(const std::string& key, const TelemetryParameters& parameters);
void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters);
}  // namespace TelemetryServiceManager
