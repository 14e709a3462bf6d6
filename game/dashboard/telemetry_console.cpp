#include "game/dashboard/telemetry_console.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/template.h"
#include "canvas/canvas.h"
#include "canvas/canvas_rect.h"
#include "canvas/label.h"
#include "data/preferences.h"
#include "game/core/services/format.h"
#include "game/dashboard/tabs/line_list.h"
#include "game/grownups/device/email_manager.h"
#include "game/telemetry/telemetry_configuration.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "game/touch/touch_manager.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(TelemetryConsole, "Vantor.Telemetry.TelemetryConsole") {
  type.Base<Component>();
  type.Field("Window", &TelemetryConsole::_window);
  type.Field("Title", &TelemetryConsole::_title);
  type.Field("ParametersWord", &TelemetryConsole::_parametersWord);
  type.Field("UserPropertiesWord", &TelemetryConsole::_userPropertiesWord);
  type.Field("Lines", &TelemetryConsole::_lines);
  type.Method("Collapse", &TelemetryConsole::Collapse);
  type.Method("SendEMail", &TelemetryConsole::SendEMail);
  type.Method("SendQAEMail", &TelemetryConsole::SendQAEMail);
  type.Method("ToggleParameters", &TelemetryConsole::ToggleParameters);
  type.Method("ToggleUserProperties", &TelemetryConsole::ToggleUserProperties);
}

namespace {
constexpr const char *ShowParametersKey = "TelemetryConsole.ShowParameters",
                     *ShowUserPropertiesKey = "TelemetryConsole.ShowUserProperties";
constexpr size_t MostEntries = 2000;  // all properties are told of every few seconds

bool LogsParameters() { return Preferences::Get(ShowParametersKey, 0) == 1; }

void CancelTouches() { TouchManager::Instance().CancelAllTouches(); }
}  // namespace

void TelemetryConsole::Create() {
  if (!Scenes::FindAll<TelemetryConsole>().empty()) return;
  const Handle<Template> console = Packaged::Find<Template>("UI/Dashboard/TelemetryConsole");
  if (!console) return Log::Error("There is no telemetry console");
  Scenes::KeepAcrossLoads(Copy(console->Root()));
}

void TelemetryConsole::OnWake() {
  VantorTelemetry::Configuration().Updated.Add(this, &TelemetryConsole::OnConfigured);
  OnConfigured();
  VantorTelemetry::AddEventHandler(*this);
  VantorTelemetry::AddSavedEventHandler(*this);
  VantorTelemetry::AddTimedEventHandler(*this);
  VantorTelemetry::AddUserPropertyHandler(*this);
}

void TelemetryConsole::OnConfigured() {
  VantorTelemetryWrapperConfiguration& configuration = VantorTelemetry::Configuration();
  configuration.IsEventNameCollectionEnabled = configuration.IsConsoleEnabled;
  if (_window->OwnObject().IsActiveItself() == configuration.IsConsoleEnabled) return;
  _window->OwnObject().SetActive(configuration.IsConsoleEnabled);
  ShowAnew();
}

void TelemetryConsole::AddEvent(const std::string& name, const TelemetryParameters& parameters) {
  const auto& services = TelemetryServiceManager::ListOfServices();
  const bool isWhitelisted =
      std::ranges::any_of(services, [&](const Ref<TelemetryService>& service) { return service->CanLogEvent(name); });
  Add({.Text = name, .Parameters = parameters, .IsWhitelisted = isWhitelisted});
}

void TelemetryConsole::OnEventLogged(const std::string& name, const TelemetryParameters& parameters) {
  _telemetryEventCurrentSession.insert(name);
  AddEvent(name, parameters);
}
void TelemetryConsole::OnEventLoaded(const std::string& name) { AddEvent(name, {}); }
void TelemetryConsole::OnTimedEventStarted(const std::string& name, const TelemetryParameters& parameters) {
  OnEventLogged(name, parameters);
}
void TelemetryConsole::OnTimedEventEnded(const std::string& name, const TelemetryParameters& parameters) {
  OnEventLogged(name, parameters);
}
void TelemetryConsole::OnUserPropertyUpdated(const std::string& name, const std::string& value) {
  Add({.Text = value.empty() ? name : name + "=" + value, .IsProperty = true});
}
void TelemetryConsole::OnUserPropertyUpdated(const std::string& name, const TelemetryParameters& parameters) {
  Add({.Text = name, .Parameters = parameters, .IsProperty = true});
}

void TelemetryConsole::Add(Entry entry) {
  _consoleContents.push_back(std::move(entry));
  if (_consoleContents.size() > MostEntries) _consoleContents.pop_front();
  if (!_window->OwnObject().IsActive()) return;
  Show(_consoleContents.back());
  ShowTitle();
}

void TelemetryConsole::Show(const Entry& entry) {
  if (entry.IsProperty && !_logUserProperties) return;
  std::string text = entry.Text;
  if (LogsParameters())
    for (const auto& [key, value] : entry.Parameters) text += "\n   " + key + "=" + value;
  _lines->Add(std::move(text), entry.IsProperty      ? Color(0, 1, 1)
                               : entry.IsWhitelisted ? Color()
                                                     : Color(1, 0.3f, 0.3f));
}

void TelemetryConsole::ShowTitle() {
  _title->SetText(Format("Telemetry EventsTotal No Events: {0} Event count for Current Session: {1}",
                         VantorTelemetry::GetTotalEventCounts(), _telemetryEventCurrentSession.size()));
}

void TelemetryConsole::ShowAnew() {
  _lines->Clear();
  for (const Entry& entry : _consoleContents) Show(entry);
  _parametersWord->SetText(Format("Parameters: {0}", LogsParameters()));
  _userPropertiesWord->SetText(Format("User Properties: {0}", _logUserProperties));
  ShowTitle();
}

void TelemetryConsole::Collapse() {
  CancelTouches();
  _isConsoleCollapsed = !_isConsoleCollapsed;
  _window->SetSize(Axis::Y, _isConsoleCollapsed ? 120 : 600);
}

void TelemetryConsole::ToggleParameters() {
  CancelTouches();
  Preferences::Set(ShowParametersKey, int32_t(!LogsParameters()));
  ShowAnew();
}

void TelemetryConsole::ToggleUserProperties() {
  CancelTouches();
  _logUserProperties = !_logUserProperties;
  Preferences::Set(ShowUserPropertiesKey, int32_t(_logUserProperties));
  ShowAnew();
}

void TelemetryConsole::SendEMail() {
  CancelTouches();
  SendNames(false);
}
void TelemetryConsole::SendQAEMail() { SendNames(true); }

void TelemetryConsole::SendNames(bool withFlags) {
  std::string names;
  for (const auto& [name, flag] : VantorTelemetry::CollectedEventNames())
    names += name + (withFlags ? Format("({0})", int(flag)) : "") + '\n';
  EmailManager::SendEmail({.To = VantorTelemetry::Configuration().EmailRecipient,
                           .Subject = Format("Telemetry Event Names - {0} - GooglePlay", VantorTelemetry::AppName()),
                           .Body = names});
}

void TelemetryConsole::OnDrag(const PointerPtr& event) {
  const float scale = Canvas::Above(OwnObject())->Top().ScaleFactor();
  _window->SetAnchoredPosition(_window->AnchoredPosition() + event->Delta / scale);
}
