/*
 * Loads the crash report settings and starts the Backtrace client if they are enabled. There are
 * two occasions for it: right after the settings were loaded, and once more at the first server
 * response, after which the handler removes itself. Both hand over the fields as they stand at
 * that moment.
 */
#include "game/telemetry/backtrace_initializer.h"

#include "device/plugins.h"
#include "game/core/services/backtrace_wrapper.h"
#include "object/type.h"

TYPE(BacktraceInitializer, "Vantor.Backtrace.BacktraceInitializer") { type.Base<ModuleInitializer<>>(); }

void BacktraceSettingsConfiguration::LoadFromJsonFile(const JsonFile& json) {
  Enabled = json.GetBoolValue("Enabled");
  ServerAddress = json.GetStringValue("ServerAddress");
  // This fallback and those below equal the defaults of the fields in the class, so the two places
  // have to change together.
  ReportsPerMinute = json.GetIntValue("ReportsPerMinute", 50);
  SendAnrExceptions = json.GetBoolValue("SendAnrExceptions", true);
  SendOutOfMemoryExceptions = json.GetBoolValue("SendOutOfMemoryExceptions", true);
  EnableBreadcrumbs = json.GetBoolValue("EnableBreadcrumbs", true);
  // 125 is 1 + 4 + 8 + 16 + 32 + 64, each kind except log (2). The 31 below is 1 + 2 + 4 + 8 + 16,
  // all five levels.
  BreadcrumbLogType = json.GetIntValue("BreadcrumbLogType", 125);
  BreadcrumbLogLevel = json.GetIntValue("BreadcrumbLogLevel", 31);
}

void BacktraceInitializer::InitializeModule() {
  _settings = DynamicConfiguration::Create<BacktraceSettingsConfiguration>();
  // Subscribed before Load, so that a response arriving inside of that call is not missed.
  _settings->ServerResponseReceived.Add(this, &BacktraceInitializer::OnServerResponse);
  _settings->Load();
  StartIfEnabled();
  OnSuccess();
}

void BacktraceInitializer::OnServerResponse() {
  _settings->ServerResponseReceived.Remove(this, &BacktraceInitializer::OnServerResponse);
  StartIfEnabled();
}

void BacktraceInitializer::StartIfEnabled() {
  if (!_settings->Enabled) return;
  VantorBacktraceWrapper::StartClient({.Server = _settings->ServerAddress,
                                       .ReportsPerMinute = _settings->ReportsPerMinute,
                                       .ReportsHangs = _settings->SendAnrExceptions,
                                       .ReportsLowMemory = _settings->SendOutOfMemoryExceptions,
                                       .HasBreadcrumbs = _settings->EnableBreadcrumbs,
                                       .BreadcrumbKinds = _settings->BreadcrumbLogType,
                                       .BreadcrumbLevels = _settings->BreadcrumbLogLevel});
}

void BacktraceInitializer::OnUnloaded() {
  ModuleInitializer<>::OnUnloaded();
  // IsModuleInitialized looks at this handle, so clearing it also makes the module count as not
  // initialized.
  _settings = nullptr;
}
