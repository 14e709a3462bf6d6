/*
 * Opens web pages through the host and keeps the game's own input switched off until the last of
 * them has ended. Opening checks the address against the configured domains, queues the page's
 * handlers and suspends the event systems. The host's reports carry no page, so each is taken to
 * concern the oldest one in the queue; this works only if pages end in the order in which they
 * were opened.
 */
#include "game/grownups/pages/native_web_view_manager.h"

#include <algorithm>

#include "data/text.h"
#include "device/host.h"
#include "game/core/startup/module_initializer.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "input/event_system.h"
#include "loop/session.h"
#include "net/url.h"
#include "object/type.h"
#include "scene/scenes.h"

class WebViewsInitializer : public ModuleInitializer<> {
  void InitializeModule() override { OnSuccess(); }  // the manager comes with the first page
  bool IsModuleInitialized() const override { return true; }
};

TYPE(WebViewsInitializer, "Vantor.WebViews.Initialization.WebViewsInitializer") {}
TYPE(NativeWebViewManager, "Vantor.WebViews.NativeWebViewManager") { type.Base<SubjectObserver>(); }

std::string NativeWebViewTelemetry::PrivacyPolicyUrl;

namespace {
// The address is a global that outlives a session, so each reset clears it.
const SessionReset s_policyReset([] { NativeWebViewTelemetry::PrivacyPolicyUrl.clear(); });
}  // namespace

void NativeWebViewConfiguration::LoadFromJsonFile(const JsonFile& json) {
  // The present list is the fallback, so a file without this key leaves it as it was.
  _whitelist = GetValue(json.Values(), "Whitelist", _whitelist);
  _blacklist = GetValue(json.Values(), "Blacklist", _blacklist);
}

bool NativeWebViewConfiguration::Allows(const std::string& address) const {
  const std::optional<Url> url = Url::Parse(address);
  const std::string host = url ? Upper(url->Host) : std::string();  // domains are the same in small letters
  const auto isOf = [&](const std::string& domain) {
    // The dot keeps to whole labels: "a.example.org" belongs to "example.org", "badexample.org"
    // does not.
    return host == Upper(domain) || host.ends_with("." + Upper(domain));
  };
  // A whitelist with entries decides alone; the blacklist is then not consulted.
  if (!_whitelist.empty()) return std::ranges::any_of(_whitelist, isOf);
  return std::ranges::none_of(_blacklist, isOf);
}

void NativeWebViewManager::Initialize() {
  SingletonComponent::Initialize();
  _configuration = DynamicConfiguration::Create<NativeWebViewConfiguration>();
  _configuration->Load();
  Host::Current().WebPages->Reported.Add(this, &NativeWebViewManager::OnReported);
}

void NativeWebViewManager::OnDestroyed() {
  SingletonComponent::OnDestroyed();
  // If the manager goes while a page is open, no report will reach it, and the event systems would
  // stay disabled.
  GiveBack();
}

void NativeWebViewManager::OpenNativeWebView(const std::string& address,
                                             const std::vector<NativeWebViewOption>& options) {
  // Refused before anything is queued or suspended, so the caller's handlers are not called
  // either.
  if (address.empty() || !_configuration->Allows(address)) return;
  if (address == NativeWebViewTelemetry::PrivacyPolicyUrl) VantorTelemetry::LogEvent("MainMenu_PrivacyPolicy");
  Page& page = _pages.emplace_back();
  PageOptions wishes;
  for (const auto& [type, value] : options) {
    // std::get throws if the value is of another kind than the type says. The static makers of
    // NativeWebViewOption pair them rightly.
    switch (type) {
      case NativeWebViewOptionType::CloseCallback: page.Closed = std::get<Handler<>>(value); break;
      case NativeWebViewOptionType::TimeoutCallback: page.TimedOut = std::get<Handler<>>(value); break;
      case NativeWebViewOptionType::PageLoadedCallback: break;
      case NativeWebViewOptionType::Javascript: wishes.Script = std::get<std::string>(value); break;
      case NativeWebViewOptionType::IsScrollable: wishes.IsScrollable = std::get<bool>(value); break;
      case NativeWebViewOptionType::IsZoomable: wishes.IsZoomable = std::get<bool>(value); break;
    }
  }
  _oneFinger.Hold();
  for (const Ref<EventSystem>& system : Scenes::FindAll<EventSystem>()) {
    // Only systems switched off here are remembered, so one that was already disabled stays so
    // afterwards. A second page finds none enabled and adds nothing.
    if (!system->IsEnabled()) continue;
    _suspendedEventSystems.push_back(system);
    system->SetEnabled(false);
  }
  Host::Current().WebPages->Open(address, wishes);
}

void NativeWebViewManager::CloseNativeWebView() { Host::Current().WebPages->Close(); }

void NativeWebViewManager::OnReported(PageReport report) {
  if (_pages.empty()) return;
  // A timeout does not end the page: it stays in the queue and input stays off until its end is
  // reported too.
  if (report == PageReport::Timeout) {
    ShowTimeout();
    return _pages.front().TimedOut();
  }
  // Copied and removed before its handler runs. Input is given back first as well, so a handler
  // that opens another page does not have that page's suspension undone afterwards.
  const Page ended = _pages.front();
  _pages.pop_front();
  if (_pages.empty()) GiveBack();
  ended.Closed();
}

void NativeWebViewManager::ShowTimeout() const {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.IsCloseButtonActive = false;
  dialog.MessageText = "NO_INTERNET_POPUP_MSG";
  dialog.ConfirmButtonText = "CONFIRM_BUTTON_MSG";
  dialog.Confirmed.Add(DialogBuilder::Close());
  dialog.ShowDialog();
}

void NativeWebViewManager::GiveBack() {
  _oneFinger.Release();
  // The list is emptied before the loop. A system may have been destroyed in the meantime, hence
  // the check.
  for (const Ref<EventSystem>& system : std::exchange(_suspendedEventSystems, {}))
    if (system) system->SetEnabled(true);
}
