#include "game/persistence/configurations/dynamic_configuration.h"

#include "data/text.h"
#include "game/core/values/texts.h"
#include "game/persistence/configurations/json_file_extensions.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/filters/filter_run.h"
#include "game/platform/system/authentication_service.h"
#include "game/serialization/json/typed_reads.h"
#include "object/error.h"
#include "object/guard.h"
#include "object/log.h"

namespace {
const SessionReset s_dynamicConfigurationReset([] { DynamicConfiguration::UserProperties.reset(); });
}  // namespace

std::string LocationText(ConfigurationLocation location) {
  switch (location) {
    case ConfigurationLocation::Local: return "local";
    case ConfigurationLocation::DataServer: return "dataServer";
    case ConfigurationLocation::AbTest: return "abTest";
    case ConfigurationLocation::None: break;
  }
  return {};
}

void DynamicConfiguration::OnLoaded() {
  DataServerClient::OnDataServerInitialized.Add(this, &DynamicConfiguration::OnDataServerClientInitialized);
}

bool DynamicConfiguration::IsGdprComplianceRequired() const {
  return DataServerClient::IsGdprComplianceRequired(Key());
}

void DynamicConfiguration::Load() {
  if (!IsCacheEnabled()) DataServerClient::Cache().Delete(Key());
  if (!DataServerClient::IsInstanceNull() || !IsCacheEnabled()) return AskDataServer();

  // The client will tell when it has started. Until then there is what an earlier run has kept, or what is packaged.
  const Handle<JsonFile> local = DataServerClient::CachedJsonFileForKey(Key());
  local ? Reload(local) : AskDataServer();
}

// One that fails must not keep the others from asking.
void DynamicConfiguration::OnDataServerClientInitialized() {
  Guarded(this, [this] { AskDataServer(); });
}

void DynamicConfiguration::AskDataServer() {
  const Handle<JsonFile> known =
      DataServerClient::Instance().GetJsonFileForKey(Key(), {this, &DynamicConfiguration::OnDataServerResponse});
  if (!IsCacheEnabled()) return;
  if (known != _received) Reload(known);  // offline it was the reply already
  TellIfMissing(known);
}

void DynamicConfiguration::TellIfMissing(const Handle<JsonFile>& known) {
  if (_configuration || (known && !known->IsDamaged()) || std::exchange(_hasToldThatMissing, true)) return;
  Log::Warning("The configuration " + Key() + (known ? " is damaged" : " is missing") + ". Its defaults hold");
}

void DynamicConfiguration::OnDataServerResponse(DataServerRequest& request) {
  _didReceiveDataServerCallback = true;
  if (!request.HasContent()) return OnServerResponseError(request);
  SetLocation(ConfigurationLocation::DataServer);
  Reload(request.ProcessedJsonFile);
  _didReceiveDataFromServer = true;
  ServerResponseReceived(this);
}

void DynamicConfiguration::Reload(Handle<JsonFile> json) {
  if (!json || json->Values().empty()) return;
  const bool isNew = Take(Clone(*json));
  _received = json;
  ReportLocation();
  if (!isNew) return;
  WriteDebugCopy();
  Updated(this);
}

void DynamicConfiguration::TellOfMisread(const MisreadKeys& misread) const {
  const std::string names = Joined(misread.Found(), ", ");
  if (!names.empty()) Log::Warning("The configuration " + Key() + " is read without what is wrong in it: " + names);
}

bool DynamicConfiguration::Take(const Handle<JsonFile>& content) {
  const Handle<JsonFile> old = _configuration;
  const MisreadKeys misread;
  try {
    Preprocess(*content);
    if (old && IsEqualByValue(content->Values(), old->Values())) return false;
    _configuration = content;
    ReadVersion();
    LoadFromJsonFile(*content);
    TellOfMisread(misread);
    return true;
  } catch (...) {
    _configuration = old;
    if (old) LoadFromJsonFile(*old);  // some fields may hold the new content already
    throw Error("The configuration " + Key() + " is not taken: " + ErrorText(std::current_exception()));
  }
}

void DynamicConfiguration::ReportLocation() {
  if (std::exchange(_previousLocation, _location) == _location || !UserProperties) return;
  UserProperties->Set("CONFIG_" + Upper(Key()), LocationText(_location));
}

void DynamicConfiguration::ReadVersion() {
  const ValueMap metadata = GetValue<ValueMap>(_configuration->Values(), "Metadata");
  const std::string text = GetValue(metadata, "Version", "");
  if (text.empty()) return;
  const Version version = Version::Parse(text).value_or(Version{{0, 0, 0, -1}});
  const Version previous = std::exchange(_version, version);
  if (previous != version && previous != Version()) OnVersionChanged(previous, version);
}

void DynamicConfiguration::WriteDebugCopy() const {
  if (!IsStaffDevice()) return;
  if (const auto path = DataServerClient::Cache().GetDebugFilePath(Key())) WriteFile(*_configuration, *path);
}

void FilterableConfiguration::OnLoaded() {
  DynamicConfiguration::OnLoaded();
  FilterStatusHandler::RegisterCallback({this, &FilterableConfiguration::ReloadOverrides});
}

void FilterableConfiguration::SetOverrides(const ValueMap& overrides) {
  for (const auto& [key, value] : overrides) _overrides.Set(key, value);
}

void FilterableConfiguration::Preprocess(JsonFile& json) {
  _overrides = {};
  ProcessFilters(json, *this);
  ApplyOverrides(json, _overrides);
}

void FilterableConfiguration::ApplyOverrides(JsonFile& json, const ValueMap& overrides) {
  if (json.Values().empty()) return;
  for (const auto& [key, value] : overrides) json.Values().Set(key, value);
  LoadFromJsonFile(json);
}

void FilterableConfiguration::ReloadOverrides() {
  if (!Configuration()) return;
  const Handle<JsonFile> content = Clone(*Received());  // without the overrides of last time
  Preprocess(*content);
  Configuration()->SetValues(content->Values());
}
