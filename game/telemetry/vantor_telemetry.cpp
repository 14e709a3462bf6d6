/*
 * Passes events, timed events and user properties on to the telemetry services, and then to the
 * handlers that the game has added. Everything it remembers lies in one state that a session reset
 * replaces, so a new session starts from nothing. Initialize does its setup once per session and
 * afterwards only reports module versions again, which it also does when the configuration is
 * updated. Contexts form a stack of collected events, logged when their context ends. The
 * configuration is created at its first use, before or during Initialize.
 */
#include "game/telemetry/vantor_telemetry.h"

#include <algorithm>

#include "data/files.h"
#include "game/content/localization/localization_service.h"
#include "game/core/project/project_metadata.h"
#include "game/core/services/core_services.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/serialization/json/vantor_json.h"
#include "game/telemetry/event_service.h"
#include "game/telemetry/install_referrer.h"
#include "game/telemetry/telemetry_configuration.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/log.h"

// A unique event removes what was collected before it, but later events still join: "one", unique
// "only", "last" leaves "only" and "last".
void TelemetryContext::AddEvent(TelemetryEvent event) {
  if (event.IsUniqueEvent) Events.clear();
  Events.push_back(std::move(event));
}

// Events go out under their own names; the name of the context is not put in front.
void TelemetryContext::LogEvents() const {
  for (const TelemetryEvent& event : Events) VantorTelemetry::LogEvent(event);
}

namespace VantorTelemetry {
Event<const std::string&> OnAttributionTokenReceived;

namespace {
// Handlers of one kind, told in the order they were added. A null handler is refused with
// NullArgumentError, and adding one again changes nothing.
template <class T>
class Listeners {
 public:
  void Add(Ref<T> handler) {
    if (!handler) throw NullArgumentError("handler");
    if (std::find(_all.begin(), _all.end(), handler) == _all.end()) _all.push_back(handler);
  }
  template <class F>
  void Tell(F&& tell) const {
    if (_all.empty()) return;
    // Goes through a copy, since a handler may add another while it is told, which could move the
    // vector's elements. The new one hears from the next call on.
    for (const Ref<T>& handler : std::vector(_all))
      if (handler) tell(*handler);
  }

 private:
  std::vector<Ref<T>> _all;
};

struct State {
  Listeners<IEventHandler> EventHandlers;
  Listeners<ISavedEventHandler> SavedEventHandlers;
  Listeners<ITimedEventHandler> TimedEventHandlers;
  Listeners<IUserPropertyHandler> UserPropertyHandlers;
  ValueMap EventNames;  // collected, each with the flag of its latest use
  std::vector<TelemetryContext> ContextStack;
  Handle<VantorTelemetryWrapperConfiguration> Configuration;
  std::unique_ptr<GooglePlayTelemetry> GooglePlay;
  bool IsInitialized = false;
};
State s_state;
// Dropping the state also clears IsInitialized and the configuration, so the next Initialize does
// its whole setup again. References from Configuration() must not be kept across this.
const SessionReset s_vantorTelemetryReset([] {
  s_state = {};
  OnAttributionTokenReceived.Clear();
});

std::string EventNamesPath() { return Files::Path(Folder::Persistent) + "/TelemetryEvents.json"; }

void ReadEventNames() {
  const std::optional<std::string> text = Files::ReadText(EventNamesPath());
  if (!text) return;
  s_state.EventNames = VantorJson::HashtableFromJson(*text);
  // The copy is needed because a handler may log an event, which can add to the map during the
  // loop.
  for (const auto& [key, _] : ValueMap(s_state.EventNames))
    if (const std::string* name = key.Get<std::string>())
      s_state.SavedEventHandlers.Tell([&](ISavedEventHandler& handler) { handler.OnEventLoaded(*name); });
}

void CollectEventName(const std::string& name, bool ignoreWhitelist) {
  // Looks at the state and not at Configuration(), so that logging an event does not create and
  // load the settings. Until something else has done so, no name is collected.
  if (!s_state.Configuration || !s_state.Configuration->IsEventNameCollectionEnabled) return;
  // The flag is kept as 1.0 or 0.0, the form that CollectedEventNames compares with after the
  // names have been through JSON.
  s_state.EventNames.Set(name, double(ignoreWhitelist));
  if (const auto text = VantorJson::JSONEncode(s_state.EventNames, true))
    Files::WriteAsync(EventNamesPath(), Bytes(text->begin(), text->end()));  // a full disk must not stop who tells
}

// "A..B" becomes "A.UNKNOWN.B".
std::string Repaired(const std::string& name) {
  if (name.find("..") == name.npos) return name;
  std::string repaired;
  // The bound includes the size so that an empty part after a last dot counts: "A.." becomes
  // "A.UNKNOWN.UNKNOWN". Without a further dot, end is the size and start then passes it, which
  // ends the loop.
  for (size_t start = 0; start <= name.size();) {
    const size_t end = std::min(name.find('.', start), name.size());
    if (start > 0) repaired += '.';
    repaired += end > start ? name.substr(start, end - start) : "UNKNOWN";
    start = end + 1;
  }
  return repaired;
}

void TellOfUserProperty(const std::string& key, const std::string& value) {
  s_state.UserPropertyHandlers.Tell([&](IUserPropertyHandler& handler) { handler.OnUserPropertyUpdated(key, value); });
}
void TellOfUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  s_state.UserPropertyHandlers.Tell(
      [&](IUserPropertyHandler& handler) { handler.OnUserPropertyUpdated(key, parameters); });
}

void ReportLocale(const DataServerClientLocale& locale) {
  SetUserProperties({{"DATA_SERVER_COUNTRY", locale.CountryCode()}, {"DATA_SERVER_REGION", locale.RegionCode()}});
}

void ReportDataServer() {
  Object* owner = &Configuration();
  DataServerClient::LocaleUpdated.Add(owner, &ReportLocale);
  constexpr const char* Verification = "DATA_SERVER_RSA_VERIFICATION";
  DataServerClient::RsaVerificationSucceeded.Add(owner, [] { SetUserProperty(Verification, "succeeded"); });
  DataServerClient::RsaVerificationFailed.Add(owner, [] { SetUserProperty(Verification, "failed"); });
  // The subscription tells of later changes only, so the present locale is reported here.
  ReportLocale(DataServerClient::Locale());
}

void ReportModuleVersions() {
  const Ref<ProjectMetadata> project = ProjectMetadata::Instance();
  TelemetryParameters versions;
  for (const std::string& name : Configuration().PackagesUserProperties) {
    // Without project metadata, or for an empty or unknown name, there is no module and the entry
    // is skipped.
    const ModuleMetadata* module = project && !name.empty() ? project->GetModuleMetadata(name) : nullptr;
    if (!module) continue;
    const std::string& sdk = module->SdkVersion.Value;
    // With an SDK version "5.1" and a version "2.0" this gives "5.1_2.0"; without an SDK version
    // just "2.0". A module with neither is left out.
    const std::string version = (sdk.empty() ? "" : sdk + "_") + module->Version.Value;
    if (!version.empty()) versions["PACKAGE_" + module->Name] = version;
  }
  if (!versions.empty()) SetUserProperties(versions);
}
}  // namespace

void Initialize() {
  // The flag is set before the work, so a call that comes back here during the setup goes straight
  // to the module versions.
  if (!std::exchange(s_state.IsInitialized, true)) {
    CoreServices::Own<EventService>(std::make_unique<EventService>());
    ReportDataServer();
    VantorTelemetryWrapperConfiguration& configuration = Configuration();
    // Properties given as functions may depend on the language, and an update evaluates them anew.
    if (const auto localization = CoreServices::Get<ILocalizationService>())
      localization->LocaleUpdated.Add(&configuration, [] { UpdateUserProperties(); });
    // An update can change the list of packages, which the repeated call then reports. What
    // loading brought in before this subscription is covered by the report at the end.
    configuration.Updated.Add(&configuration, [] { Initialize(); });
    Guarded({}, &ReadEventNames);
    // Kept in the state because the store may answer long after the request.
    s_state.GooglePlay = std::make_unique<GooglePlayTelemetry>();
    s_state.GooglePlay->LogInstallReferrerDetails();
    SetUserProperty("ICLOUD_ENABLED", SaveManager::Instance().IsCloudEnabled() ? "True" : "False");
  }
  ReportModuleVersions();
}

// Offers the event to each active service, and to the handlers whether or not a service took it.
// The flag is only collected with the name and has no say in what is sent. Names are collected as
// given, before the repair.
void LogEvent(std::string eventName, const TelemetryParameters& parameters, bool ignoreWhitelist) {
  CollectEventName(eventName, ignoreWhitelist);
  const std::string name = Repaired(eventName);
  for (const Ref<TelemetryService>& service : std::vector(TelemetryServiceManager::ListOfServices())) {
    // A disabled service queues, and so does one that can queue while there is internet. Otherwise
    // the event is logged at once if the service accepts its name, and dropped for that service if
    // not.
    if (!service->IsEnabled() ||
        (service->CanQueueEvents() && VantorInternetReachability::Instance().IsInternetReachable())) {
      service->QueueEvent(name, parameters);
    } else if (service->CanLogEvent(name)) {
      service->LogEvent(name, parameters);
    }
  }
  s_state.EventHandlers.Tell([&](IEventHandler& handler) { handler.OnEventLogged(name, parameters); });
}

void LogEvent(const TelemetryEvent& event, bool ignoreWhitelist) {
  LogEvent(event.EventName, event.Parameters, ignoreWhitelist);
}

void LogDebug(const std::string& typeName, TelemetryParameters parameters) {
  // emplace leaves a TYPE that the caller has given as it is.
  parameters.emplace("TYPE", typeName);
  LogEvent("DEBUG", parameters, true);
}

void SetUserProperty(const std::string& key, std::string value) {
  TelemetryServiceManager::SetUserProperty(key, value);
  TellOfUserProperty(key, value);
}
void SetUserProperty(const std::string& key, std::function<std::string()> value) {
  TelemetryServiceManager::SetUserProperty(key, value);
  // The function is called once for each handler, so handlers may get different values; an empty
  // function is told as "null".
  s_state.UserPropertyHandlers.Tell(
      [&](IUserPropertyHandler& handler) { handler.OnUserPropertyUpdated(key, value ? value() : "null"); });
}
void SetUserProperties(const TelemetryParameters& properties) {
  // The services' side gets the set in one call, while handlers hear of each property by itself.
  TelemetryServiceManager::SetUserProperties(properties);
  for (const auto& [key, value] : properties) TellOfUserProperty(key, value);
}
void AddUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  TelemetryServiceManager::AddUserProperty(key, parameters);
  TellOfUserProperty(key, parameters);
}
void AppendUserProperty(const std::string& key, const TelemetryParameters& parameters) {
  TelemetryServiceManager::AppendUserProperty(key, parameters);
  TellOfUserProperty(key, parameters);
}
void UpdateUserProperties() { TelemetryServiceManager::UpdateUserProperties(); }

void StartTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {
  CollectEventName(eventName, false);
  // Goes to all registered services, not just the active ones as LogEvent does, so a change of the
  // active list between start and end does not separate the two. The name is passed on unrepaired.
  for (const auto& service : TelemetryServiceManager::Registered()) service->StartTimedEvent(eventName, parameters);
  s_state.TimedEventHandlers.Tell(
      [&](ITimedEventHandler& handler) { handler.OnTimedEventStarted(eventName, parameters); });
}
void EndTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {
  CollectEventName(eventName, false);
  for (const auto& service : TelemetryServiceManager::Registered()) service->EndTimedEvent(eventName, parameters);
  s_state.TimedEventHandlers.Tell(
      [&](ITimedEventHandler& handler) { handler.OnTimedEventEnded(eventName, parameters); });
}

void StartContext(TelemetryContext context) { s_state.ContextStack.push_back(std::move(context)); }
void EndContext() {
  if (s_state.ContextStack.empty()) return;
  // Taken off the stack before its events are logged, so that a handler which starts or ends a
  // context meanwhile works on the remaining stack.
  const TelemetryContext ended = std::move(s_state.ContextStack.back());
  s_state.ContextStack.pop_back();
  ended.LogEvents();
}
// Discards the collected events without logging them.
void ClearContext() { s_state.ContextStack.clear(); }

// The pointer leads into the stack and holds only until a context is started, ended or cleared.
TelemetryContext* GetCurrentContext() {
  if (!s_state.ContextStack.empty()) return &s_state.ContextStack.back();
  Log::Error("There is no context on the stack");
  return nullptr;
}

std::string GetFullContext() {
  std::string names;
  for (const TelemetryContext& context : s_state.ContextStack) names += context.ContextName + '.';
  return names;
}

void AddEventHandler(Ref<IEventHandler> handler) { s_state.EventHandlers.Add(handler); }
// Names are loaded once, inside of Initialize, so a handler added after that is not told of them.
void AddSavedEventHandler(Ref<ISavedEventHandler> handler) { s_state.SavedEventHandlers.Add(handler); }
void AddTimedEventHandler(Ref<ITimedEventHandler> handler) { s_state.TimedEventHandlers.Add(handler); }
void AddUserPropertyHandler(Ref<IUserPropertyHandler> handler) { s_state.UserPropertyHandlers.Add(handler); }

VantorTelemetryWrapperConfiguration& Configuration() {
  if (!s_state.Configuration) {
    // Stored before Load, so that code which asks for the configuration during the load gets this
    // one and does not create another.
    s_state.Configuration = DynamicConfiguration::Create<VantorTelemetryWrapperConfiguration>();
    s_state.Configuration->Load();
  }
  return *s_state.Configuration;
}

std::string AppName() { return TranslatedText(Configuration().AppNameLocalizationKey, ""); }

// Counts different names, not how often they were logged.
int GetTotalEventCounts() { return int(s_state.EventNames.size()); }

std::vector<std::pair<std::string, bool>> CollectedEventNames() {
  std::vector<std::pair<std::string, bool>> names;
  for (const auto& [key, flag] : s_state.EventNames)
    if (const std::string* name = key.Get<std::string>()) names.emplace_back(*name, flag == Value(1.0));
  return names;
}
}  // namespace VantorTelemetry
