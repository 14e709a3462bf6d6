/*
 * Passes events and user properties on to the device's analytics client once the wrapper has
 * started it. Properties are collected in a local map, and a flag tells whether the map has
 * changed since it was last handed over. Each event that is logged hands over a changed map first,
 * so the client knows the current properties by then. Adding and appending bypass the map and go
 * straight to the client.
 */
#include "game/telemetry/amplitude/amplitude_telemetry_service.h"

#include <algorithm>

#include "device/host.h"
#include "game/telemetry/amplitude/amplitude_configuration.h"
#include "game/telemetry/amplitude/amplitude_wrapper.h"
#include "object/type.h"

TYPE(AmplitudeTelemetryService, "Vantor.Analytics.AmplitudeTelemetryService") {}

namespace {
bool Contains(const std::vector<std::string>& list, const std::string& name) {
  return std::find(list.begin(), list.end(), name) != list.end();
}

ValueMap ToValues(const TelemetryParameters& parameters) {
  ValueMap values;
  values.Reserve(parameters.size());
  for (const auto& [name, value] : parameters) values.Set(name, value);
  return values;
}
}  // namespace

void AmplitudeTelemetryService::Initialize() {
  SetEnabled(false);
  TelemetryService::Initialize();
}

bool AmplitudeTelemetryService::CanLogEvent(const std::string& eventName) const {
  const AmplitudeConfiguration& configuration = AmplitudeWrapper::Configuration();
  return Contains(configuration.TelemetryWhitelist, eventName) &&
         !Contains(configuration.TelemetryBlacklist, eventName);
}

void AmplitudeTelemetryService::LogEvent(const std::string& eventName, const TelemetryParameters& parameters) {
  if (!AmplitudeWrapper::Initialized()) return;
  UpdateUserProperties();
  ValueMap values = ToValues(parameters);
  // Without UseId the event must not carry the value that would tell this device from others.
  if (!AmplitudeWrapper::Configuration().UseId) values.Remove("vantorID");
  Host::Current().Analytics->Log(eventName, values);
}

void AmplitudeTelemetryService::SetUserProperty(const std::string& key, const std::string& value) {
  if (key.empty()) return;
  const Value* known = _userProperties.Find(key);
  const std::string* text = known ? known->Get<std::string>() : nullptr;
  // Setting the same text again is no change; otherwise the next event would send the whole map
  // once more.
  if (text && *text == value) return;
  _userProperties.Set(key, value);
  _haveChanged = true;
}

void AmplitudeTelemetryService::RemoveUserProperty(const std::string& key) {
  if (_userProperties.Remove(key)) _haveChanged = true;
}

void AmplitudeTelemetryService::UpdateUserProperties() {
  // The flag is cleared only while the client runs, so earlier changes stay marked until they can
  // be delivered. It starts as true, so the first call after the start sends the map even if it is
  // empty.
  if (AmplitudeWrapper::Initialized() && std::exchange(_haveChanged, false))
    Host::Current().Analytics->ReplaceProperties(_userProperties);
}

void AmplitudeTelemetryService::AddUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  Host::Current().Analytics->Add(key, ToValues(parameters));
}

void AmplitudeTelemetryService::AppendUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  Host::Current().Analytics->Append(key, ToValues(parameters));
}
