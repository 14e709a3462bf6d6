/*
 * Keeps the registered telemetry services and the properties of the player. Every change of a
 * property hands the whole set to all registered services, active or not, while adding and
 * appending reach only the active ones. Which are active is decided by the ends of their type
 * names, both when the settings change and when a service is added later. Properties have two
 * stores, fixed values and functions, and a fixed value hides a function of the same key.
 */
#include "game/telemetry/telemetry_service_manager.h"

#include <algorithm>
#include <map>

#include "data/text.h"
#include "game/core/services/free_later.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type.h"

namespace TelemetryServiceManager {
Event<Ref<TelemetryService>> ServiceAdded;

namespace {
// Owns the services; s_activeServices only refers to them, so a service has to leave that list
// before it is freed.
std::map<std::string, std::unique_ptr<TelemetryService>> s_services;  // by the class's full name
std::vector<Ref<TelemetryService>> s_activeServices;
// Kept even if nothing matches yet, because Add compares each new service with them.
std::vector<std::string> s_activeServiceNames;  // ends of full names
bool s_useAllServices = true;

// The functions are called at each reading, so their values are as fresh as the last update.
std::map<std::string, std::function<std::string()>> s_dynamicProperties;
TelemetryParameters s_staticProperties;

const SessionReset s_telemetryServiceManagerReset([] {
  ServiceAdded.Clear();
  s_services.clear();
  s_activeServices.clear();
  s_activeServiceNames.clear();
  s_useAllServices = true;
  s_dynamicProperties.clear();
  s_staticProperties.clear();
});

void Activate(TelemetryService& service) {
  // A service can match several names in the settings, but must not get a property added twice.
  if (std::find(s_activeServices.begin(), s_activeServices.end(), Ref(service)) == s_activeServices.end())
    s_activeServices.emplace_back(service);
}

void GiveUserProperties(TelemetryService& service, const TelemetryParameters& properties) {
  for (const auto& [key, value] : properties) service.SetUserProperty(key, value);
}

void Store(std::string_view key, std::string value) {
  // Keys are stored in capitals, and readers use Upper too, so "platform" and "PLATFORM" are one
  // property. An empty key is ignored.
  if (!key.empty()) s_staticProperties[Upper(key)] = std::move(value);
}
}  // namespace

TelemetryService& Add(std::unique_ptr<TelemetryService> service) {
  // Runs before the service is in the map, so what it sets on itself here is overwritten by shared
  // properties of the same key further down.
  service->Initialize();
  const std::string name(Types::Of(*service).FullName());
  // One service for each type: a second one of the same type takes the place of the first, which
  // leaves the active list and goes to FreeLater instead of being destroyed on the spot.
  std::unique_ptr<TelemetryService>& place = s_services[name];
  if (place) std::erase(s_activeServices, Ref<TelemetryService>(place));
  FreeLater(std::move(place));
  place = std::move(service);
  TelemetryService& added = *place;
  const auto isNamed = [&](const std::string& end) { return name.ends_with(end); };
  if (s_useAllServices || std::any_of(s_activeServiceNames.begin(), s_activeServiceNames.end(), isNamed))
    Activate(added);
  // A service that comes late gets all that was set before it, and only then do listeners hear of
  // it.
  GiveUserProperties(added, UserProperties());
  ServiceAdded(added);
  return added;
}

std::vector<Ref<TelemetryService>> Registered() {
  std::vector<Ref<TelemetryService>> all;
  for (const auto& [name, service] : s_services) all.emplace_back(service);
  return all;
}

// The Ref is taken by value: a caller may pass an element of the active list, which the erase
// below would overwrite. A service that isn't registered is left alone.
void DestroyService(Ref<TelemetryService> service) {
  std::erase(s_activeServices, service);
  const auto known =
      std::ranges::find_if(s_services, [&](const auto& one) { return one.second.get() == service.Get(); });
  if (known == s_services.end()) return;
  FreeLater(std::move(known->second));
  s_services.erase(known);
}

const std::vector<Ref<TelemetryService>>& ListOfServices() { return s_activeServices; }

void UpdateActiveServices(const std::vector<std::string>& activeServices, bool useAllServices) {
  constexpr std::string_view Suffix = "TelemetryService";
  s_activeServices.clear();
  s_activeServiceNames.clear();
  s_useAllServices = useAllServices;
  if (useAllServices)
    for (const auto& [name, service] : s_services) Activate(*service);
  for (std::string end : activeServices) {
    // "Amplitude" becomes "AmplitudeTelemetryService" and matches every full name with this
    // ending, whatever namespace stands before it.
    if (!end.ends_with(Suffix)) end += Suffix;
    for (const auto& [name, service] : s_services)
      if (name.ends_with(end)) Activate(*service);
    s_activeServiceNames.push_back(std::move(end));
  }
}

void SetUserProperty(std::string_view key, std::string value) {
  Store(key, std::move(value));
  UpdateUserProperties();
}

void SetUserProperty(std::string_view key, std::function<std::string()> value) {
  // An empty function would throw when called, so the fixed text "null" is stored in its place.
  if (!value) return SetUserProperty(key, "null");
  if (!key.empty()) s_dynamicProperties[Upper(key)] = std::move(value);
  UpdateUserProperties();
}

void SetUserProperties(const TelemetryParameters& properties) {
  // Stores everything first and updates once, where single calls would send the whole set for each
  // property.
  for (const auto& [key, value] : properties) Store(key, value);
  UpdateUserProperties();
}

void RemoveUserProperty(std::string_view key) {
  const std::string name = Upper(key);
  s_staticProperties.erase(name);
  s_dynamicProperties.erase(name);
  // The services hold copies of their own, so clearing the two stores wouldn't be enough.
  for (const auto& [_, service] : s_services) service->RemoveUserProperty(name);
}

void ClearAll() {
  ClearDynamic();
  ClearStatic();
}
void ClearDynamic() { s_dynamicProperties.clear(); }
void ClearStatic() { s_staticProperties.clear(); }

std::optional<std::string> GetUserProperty(std::string_view key) {
  const std::string name = Upper(key);
  if (const auto found = s_staticProperties.find(name); found != s_staticProperties.end()) return found->second;
  if (const auto found = s_dynamicProperties.find(name); found != s_dynamicProperties.end()) return found->second();
  return std::nullopt;
}

TelemetryParameters UserProperties() {
  TelemetryParameters all = s_staticProperties;
  for (const auto& [key, value] : s_dynamicProperties)
    if (!all.contains(key)) Guarded({}, [&, name = key, get = value] { all[name] = get(); });
  return all;
}

void UpdateUserProperties() {
  // Gathered once before the loop, so that each function runs once per update and all services get
  // the same values.
  const TelemetryParameters properties = UserProperties();
  for (const auto& [_, service] : s_services) {
    GiveUserProperties(*service, properties);
    service->UpdateUserProperties();
  }
}

void AddUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  for (const Ref<TelemetryService>& service : s_activeServices) service->AddUserProperty(key, parameters);
}

void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  for (const Ref<TelemetryService>& service : s_activeServices) service->AppendUserProperty(key, parameters);
}
}  // namespace TelemetryServiceManager
