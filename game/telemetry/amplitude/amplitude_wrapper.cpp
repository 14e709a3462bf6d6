/*
 * Keeps the analytics settings and the service that sends through the device's client, and starts
 * that client at most once a session. Load creates both, subscribes to the settings and loads
 * them. A server response then starts the client, and so does an update while the internet is
 * unreachable. SessionReset clears the shared state, so the next Load begins anew.
 */
#include "game/telemetry/amplitude/amplitude_wrapper.h"

#include "device/host.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/authentication_service.h"
#include "game/telemetry/amplitude/amplitude_configuration.h"
#include "game/telemetry/amplitude/amplitude_telemetry_service.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(AmplitudeSettings, "Vantor.Analytics.AmplitudeSettings") { type.Base<ModuleSettings>(); }
TYPE(AmplitudeInitializer, "Vantor.Analytics.AmplitudeInitializer") { type.Base<ModuleInitializer<>>(); }

namespace AmplitudeWrapper {
namespace {
Handle<AmplitudeConfiguration> s_configuration;
Ref<TelemetryService> s_service;
bool s_initialized = false;
const SessionReset s_amplitudeWrapperReset([] {
  s_configuration = nullptr;
  s_service = nullptr;
  s_initialized = false;
});

void InitializeSDK() {
  const AmplitudeConfiguration& configuration = *s_configuration;
  // The order of the two checks matters: while the settings are disabled the flag stays false, so
  // a later response that enables them can still start the client.
  if (!configuration.Enabled || std::exchange(s_initialized, true)) return;
  s_service->SetEnabled(configuration.TelemetryEnabled);

  IAnalytics& client = *Host::Current().Analytics;
  client.SetPrivacy(configuration.TrackingOptions);
  client.ProtectChildren();
  client.TrackSessions(configuration.TrackSessionEvents);
  // The private id is handed over only when UseId allows it.
  client.Start(IsStaffDevice() ? configuration.InternalDevApiKey : configuration.ApiKey,
               configuration.UseId ? VantorUserData::Instance().PrivateId() : "");
  client.SetServer(configuration.ServerUrlOverride);
  client.SetLogging(configuration.DebugLogging);
  client.SetOnce("INSTALL_DATE", DateTime::Now().Format("dd/MM/yyyy"));
  client.Increase("TOTAL_NB_SESSIONS", 1);
  s_service->UpdateUserProperties();
}

void OnServerResponse() {
  InitializeSDK();
  // Called whether or not the client has started just now, so also with disabled settings.
  s_service->LogInitEvents();
}

void OnUpdated() {
  if (!VantorInternetReachability::Instance().IsInternetReachable()) InitializeSDK();  // no answer will come
}
}  // namespace

void Load() {
  // Calls that come back here through Configuration() while the first Load is still running return
  // at once.
  if (s_configuration) return;
  // The answer may come inside of Load.
  s_configuration = DynamicConfiguration::Create<AmplitudeConfiguration>();
  s_service = TelemetryServiceManager::Add(std::make_unique<AmplitudeTelemetryService>());
  // Both statics are set by now, as they must be: the handlers dereference them.
  s_configuration->Updated.Add(s_service.Get(), &OnUpdated);
  s_configuration->ServerResponseReceived.Add(s_service.Get(), &OnServerResponse);
  s_configuration->Load();
}

AmplitudeConfiguration& Configuration() {
  Load();
  return *s_configuration;
}

bool Initialized() { return s_initialized; }
bool UsesId() { return s_configuration && s_configuration->UseId; }
}  // namespace AmplitudeWrapper

void AmplitudeInitializer::InitializeModule() {
  AmplitudeWrapper::Load();
  // Success does not wait for the client. Initialized() may still be false here, since the start
  // depends on the settings and the server.
  OnSuccess();
}
