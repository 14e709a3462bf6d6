// The tab "Advertising": what the services of advertisements, the more-apps button and the drawer are doing, a line for
// each step, and what the scheduler answers now. Its buttons ask for what no tester would want to wait for.
#include <deque>

#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/format.h"
#include "game/core/time/timer.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/tabs/line_list.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/promotion/button/vantor_network_hub_button.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/promotion/tray/cross_promo_controller.h"
#include "game/promotion/tray/cross_promo_drawer.h"
#include "game/promotion/tray/cross_promo_ui.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"

// The tab and its static entrance for messages. LogMessage works with no page open, as the lines
// are held by the Console below; the page, AdvertisementConsoleLayout, picks them up from there on
// its updates.
class AdvertisementConsole : public ContentTab {
 public:
  enum class Level { SUCCESS, INFO, WARNING, ERROR };

  void Load() override;

  static void LogMessage(Level level, std::string text);
  static void ClearConsole();
  static void ToggleGUIConsole(bool isShown);  // opens the dashboard at this tab, or closes it
  static bool ShowGUIConsole();                // whether it is open
};

TYPE(AdvertisementConsole::Level, "Vantor.Network.AdvertisementConsole.eLevel") {
  type.Member("SUCCESS", AdvertisementConsole::Level::SUCCESS);
  type.Member("INFO", AdvertisementConsole::Level::INFO);
  type.Member("WARNING", AdvertisementConsole::Level::WARNING);
  type.Member("ERROR", AdvertisementConsole::Level::ERROR);
}
TYPE(AdvertisementConsole, "Vantor.Network.AdvertisementConsole") { type.Base<ContentTab>(); }

namespace {
using Level = AdvertisementConsole::Level;

struct AdvertisementEvent {
  Level Kind;
  std::string Text;
};

// Holds the lines and runs a tester's request to show something. ShowAt preloads a place and goes
// on only when OnPreloaded reports it ready; ShowAfter goes on at once. Both then start _closing,
// whose end closes the dashboard and asks for the advertisement. OnAdResult brings the dashboard
// back. _location, _isEvent and _isAway carry the request from one step to the next, so there is
// one at a time, and a new one replaces the old.
class Console : public Object {  // outlives the page
 public:
  std::deque<AdvertisementEvent> Events;
  // Does not go down when lines are dropped or cleared: the page finds out what is new by
  // subtracting the count that it has seen.
  int EventCount = 0;  // ever heard
  Ref<Component> Page;

  Console() { _closing.Completed.Add(this, &Console::OnPageMayClose); }

  void Listen();
  void ShowAt(const std::string& location);
  void ShowAfter(const std::string& eventName);

 private:
  void ListenToButton();
  void OnButtonTapped() { AdvertisementConsole::LogMessage(Level::INFO, "The more-apps button was tapped"); }
  void OnButtonOpens() { AdvertisementConsole::LogMessage(Level::INFO, "The more-apps button opens its window"); }
  void OnButtonFinished() { AdvertisementConsole::LogMessage(Level::INFO, "The more-apps button is done"); }
  void OnButtonStatus(HubButtonStatus status);
  void OnTrayOpened() { AdvertisementConsole::LogMessage(Level::INFO, "The drawer opens"); }
  void OnTrayClosed() { AdvertisementConsole::LogMessage(Level::INFO, "The drawer closes"); }
  void OnGamesTapped(const std::vector<std::string>& apps);
  void OnParentsTold() { AdvertisementConsole::LogMessage(Level::INFO, "Parents have been told, or asked"); }
  void OnAdStatus(Ref<AdStatusListener> listener);
  void OnPreloaded(bool isReady, const std::string& location);
  void OnPageMayClose();
  void OnAdFailure();
  void OnAdResult();

  std::string _location;           // that something was asked for; empty: none
  bool _isEvent = false;           // it is one that is reported
  bool _isAway = false;            // the dashboard makes room for what shows
  AutoTimer _closing{this, 0.1f};  // a page cannot go while its own button calls
};

std::unique_ptr<Console> s_console;
// Gives the session's reset the means to drop the console with its lines. Fetch it through
// GetConsole each time instead of keeping a reference, as the next call makes a new one.
const SessionReset s_consoleReset([] { s_console.reset(); });
Console& GetConsole() {
  if (!s_console) s_console = std::make_unique<Console>();
  return *s_console;
}

// Services come and go with what the server says.
void Console::Listen() {
  // Listen adds itself here, so it runs again when advertisements become ready and can then reach
  // services that were not there before. It also runs at each wake of the page and in BeginAnew,
  // so everything in it must bear being repeated.
  AdvertisementHelper::AdvertisementsReady.Add(this, &Console::Listen);
  AdvertisementHelper::OnPreloadResult.Add(this, &Console::OnPreloaded);
  AdvertisementHelper::OnAdFailure.Add(this, &Console::OnAdFailure);
  AdvertisementHelper::OnAdResult.Add(this, &Console::OnAdResult);
  RoadToMap::OnDidPassAdWarningView.Add(this, &Console::OnParentsTold);
  ListenToButton();
  CrossPromoDrawer::TrayOpened.Add(this, &Console::OnTrayOpened);
  CrossPromoDrawer::TrayClosed.Add(this, &Console::OnTrayClosed);
  CrossPromoDrawer::OnCrossPromoControllerCloseAction.Add(this, &Console::OnGamesTapped);
  const Handler<Ref<AdStatusListener>> heard(this, &Console::OnAdStatus);
  // Leaving before joining keeps a repeated Listen from registering the same handler here twice.
  AdvertisementStatusHandler::UnRegisterAdvertisementCallbacks(heard);
  AdvertisementStatusHandler::RegisterAdvertisementCallbacks(heard);
}

void Console::ListenToButton() {
  // Without a manager there is nothing to join yet; the next Listen tries again.
  if (VantorNetworkHubButtonManager::IsInstanceNull()) return;
  VantorNetworkHubButtonManager& buttons = VantorNetworkHubButtonManager::Instance();
  buttons.OnVantorNetworkHubButtonTapped.Add(this, &Console::OnButtonTapped);
  buttons.OnVantorNetworkHubButtonOpening.Add(this, &Console::OnButtonOpens);
  buttons.OnVantorNetworkHubButtonFinished.Add(this, &Console::OnButtonFinished);
  buttons.OnVantorNetworkHubButtonStatusChanged.Add(this, &Console::OnButtonStatus);
}

void Console::OnButtonStatus(HubButtonStatus status) {
  // Other statuses pass without a line.
  if (status == HubButtonStatus::Displayed || status == HubButtonStatus::Hidden)
    AdvertisementConsole::LogMessage(Level::INFO, status == HubButtonStatus::Hidden ? "The more-apps button is gone"
                                                                                    : "The more-apps button is there");
}

void Console::OnGamesTapped(const std::vector<std::string>& apps) {
  for (const std::string& app : apps) AdvertisementConsole::LogMessage(Level::INFO, "Tapped in the drawer: " + app);
}

void Console::OnAdStatus(Ref<AdStatusListener> listener) {
  using enum AdvertisementServiceStatus;
  // Sorts a status by its outcome: done is SUCCESS, too late is WARNING, failed is ERROR. Whatever
  // is not listed, also a status added later, becomes INFO.
  const auto levelOf = [](AdvertisementServiceStatus status) {
    switch (status) {
      case AdCacheSucess:
      case AdDisplayed:
      case AdDismissed: return Level::SUCCESS;
      case AdCacheTimedOut:
      case AdDisplayTimedOut: return Level::WARNING;
      case AdCacheFailed:
      case AdDisplayFailed: return Level::ERROR;
      default: return Level::INFO;
    }
  };
  const std::string& location = AdvertisementHelper::LocationBeingShown();
  AdvertisementConsole::LogMessage(levelOf(listener->Status()),
                                   Format("{0}: {1}", listener->ServiceName(), Types::NameOf(listener->Status())) +
                                       (location.empty() ? "" : " " + location));
}

// ---- Showing something now ----

void Console::ShowAt(const std::string& location) {
  // Set before the preload is asked for, so that OnPreloaded knows the place even if the result
  // comes within the call.
  _location = location;
  _isEvent = false;
  AdvertisementHelper::PreloadAdvertisement(location, true);
}

void Console::OnPreloaded(bool isReady, const std::string& location) {
  AdvertisementConsole::LogMessage(isReady ? Level::SUCCESS : Level::WARNING,
                                   location + (isReady ? " is ready" : " has nothing to show"));
  // Each result gets its line, but only the one for the place asked for moves the request on.
  // Results for other places, during an event's request or while the dashboard is away, stop here.
  if (location != _location || _isEvent || _isAway) return;
  // A place with nothing to show ends the request, and the dashboard stays open.
  isReady ? _closing.Start() : _location.clear();
}

void Console::ShowAfter(const std::string& eventName) {
  _location = eventName;
  _isEvent = true;
  // An event needs no preload first; whether anything belongs to it turns out in OnPageMayClose.
  _closing.Start();
}

void Console::OnPageMayClose() {
  AdvertisementConsole::ToggleGUIConsole(false);
  // Set before anything is asked to show, so that a result arriving within that call already finds
  // it and brings the dashboard back.
  _isAway = true;
  if (!_isEvent) return AdvertisementHelper::ShowAdvertisement(_location, 0, {}, true);
  if (AdvertisementHelper::ShowTelemetryInterstitial(_location)) return;
  AdvertisementConsole::LogMessage(Level::WARNING, _location + " is no event at which anything shows");
  // Nothing will show, so no result is to be waited for: the dashboard is brought back by hand.
  OnAdResult();
}

void Console::OnAdFailure() {
  // Only writes the line; the way back is left to OnAdResult.
  AdvertisementConsole::LogMessage(Level::WARNING, AdvertisementHelper::LocationBeingShown() + " has shown nothing");
}

void Console::OnAdResult() {
  // Results also come from advertisements that the game itself shows. Only when the dashboard made
  // room is it opened again, and clearing the flag in the same step keeps a second result from
  // doing it twice.
  if (!std::exchange(_isAway, false)) return;
  _location.clear();
  AdvertisementConsole::ToggleGUIConsole(true);
}
}  // namespace

void AdvertisementConsole::Load() {
  ContentTab::Load();
  // Switched on by the page's toggle, this makes the console listen as soon as the tab loads,
  // before its page is opened. Otherwise listening begins when the page wakes.
  if (GetPrewarmState()) GetConsole().Listen();
}

void AdvertisementConsole::LogMessage(Level level, std::string text) {
  constexpr size_t Limit = 200;
  Console& console = GetConsole();
  console.Events.push_back({level, std::move(text)});
  ++console.EventCount;
  // The 201st line pushes out the oldest, so at most 200 are held, while EventCount goes on to
  // 201.
  if (console.Events.size() > Limit) console.Events.pop_front();
}

// EventCount stays as it is: an open page still subtracts its own count from it.
void AdvertisementConsole::ClearConsole() { GetConsole().Events.clear(); }

void AdvertisementConsole::ToggleGUIConsole(bool isShown) {
  const Ref<Dashboard> dashboard = Dashboard::Current();
  // Does nothing before the dashboard has been opened once, or when the page is already as wanted.
  // Activate is therefore not called while this page is open.
  if (!dashboard || isShown == ShowGUIConsole()) return;
  if (!isShown) return dashboard->Deactivate();
  // Activate opens the dashboard at "Home", so this tab has to be loaded after it. If the device
  // may not see the tab, "Home" stays.
  dashboard->Activate();
  if (const Ref<ContentTab> tab = Dashboard::GetContent<AdvertisementConsole>())
    dashboard->LoadContent(tab->ContentName());
}

// Nothing here sets Page back, so the answer rests on the reference becoming empty once the page
// is destroyed.
bool AdvertisementConsole::ShowGUIConsole() { return s_console && s_console->Page; }

// What the tab shows.
class AdvertisementConsoleLayout : public Component {
  DESCRIBED;

 public:
  void ShowOnly(const std::string& level);  // its name, or "All"
  void ClearConsole();
  void OnReceiveInputOnLaunchToggle(bool state);

  // The same text field serves both buttons: here its text is taken for a location, in
  // ShowAfterEvent for the name of an event.
  void ShowThere() { GetConsole().ShowAt(_place->Text()); }
  void ShowAfterEvent() { GetConsole().ShowAfter(_place->Text()); }
  void PreloadAll() { AdvertisementHelper::PreloadAllServices(); }
  void RefreshCache() { AdvertisementHelper::RefreshCache(); }
  void ToggleDrawer();
  void CompleteGameLoop();
  void EndWhatHangs();
  void BeginAnew();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  std::vector<std::string> Answers() const;

  Ref<LineList> _lines, _answers;
  Ref<TextField> _place;
  Ref<Toggle> _receivesInputOnLaunchToggle;
  // Starts at 0, so a page just opened first shows all lines still held from before.
  int _eventCount = 0;  // of those that it has shown
  std::optional<Level> _onlyLevel;
  std::vector<std::string> _shownAnswers;
  float _untilAnswers = 0;  // seconds
};

TYPE(AdvertisementConsoleLayout, "Vantor.Network.AdvertisementConsoleLayout") {
  type.Base<Component>();
  type.Field("Lines", &AdvertisementConsoleLayout::_lines);
  type.Field("Answers", &AdvertisementConsoleLayout::_answers);
  type.Field("Place", &AdvertisementConsoleLayout::_place);
  type.Field("ReceivesInputOnLaunchToggle", &AdvertisementConsoleLayout::_receivesInputOnLaunchToggle);
  type.Method("ShowOnly", &AdvertisementConsoleLayout::ShowOnly);
  type.Method("ClearConsole", &AdvertisementConsoleLayout::ClearConsole);
  type.Method("OnReceiveInputOnLaunchToggle", &AdvertisementConsoleLayout::OnReceiveInputOnLaunchToggle);
  type.Method("ShowThere", &AdvertisementConsoleLayout::ShowThere);
  type.Method("ShowAfterEvent", &AdvertisementConsoleLayout::ShowAfterEvent);
  type.Method("PreloadAll", &AdvertisementConsoleLayout::PreloadAll);
  type.Method("RefreshCache", &AdvertisementConsoleLayout::RefreshCache);
  type.Method("ToggleDrawer", &AdvertisementConsoleLayout::ToggleDrawer);
  type.Method("CompleteGameLoop", &AdvertisementConsoleLayout::CompleteGameLoop);
  type.Method("EndWhatHangs", &AdvertisementConsoleLayout::EndWhatHangs);
  type.Method("BeginAnew", &AdvertisementConsoleLayout::BeginAnew);
}

// Tells the console which page is open, which ShowGUIConsole depends on, and starts listening for
// testers who did not ask for it at the launch.
void AdvertisementConsoleLayout::OnWake() {
  GetConsole().Page = this;
  GetConsole().Listen();
  const Ref<ContentTab> tab = Dashboard::GetContent<AdvertisementConsole>();
  _receivesInputOnLaunchToggle->SetQuietly(tab && tab->GetPrewarmState());
}

void AdvertisementConsoleLayout::OnUpdate() {
  // One colour for each Level, in the order of the enum, whose value is the index: WARNING is the
  // third and takes Colors[2]. A new level needs its colour at the same position.
  static constexpr Color Colors[] = {{0, 1, 0}, {1, 1, 1}, {1, 0.92156863f, 0.015686275f}, {1, 0, 0}};
  const std::deque<AdvertisementEvent>& events = GetConsole().Events;
  // With 7 lines heard and 5 seen, 2 are coming, and the loop starts 2 before the end. With 250
  // heard, none seen and 200 held, it is cut to 200 and starts at the first. Lines that the filter
  // leaves out count as seen too.
  const size_t coming = size_t(GetConsole().EventCount - std::exchange(_eventCount, GetConsole().EventCount));
  for (size_t i = events.size() - std::min(coming, events.size()); i < events.size(); ++i)
    if (!_onlyLevel || _onlyLevel == events[i].Kind) _lines->Add(events[i].Text, Colors[size_t(events[i].Kind)]);

  // The answers are asked for at the first update and then about every half second. The list is
  // rebuilt only when a text has changed.
  if ((_untilAnswers -= Time::RawDelta()) > 0) return;
  _untilAnswers = 0.5f;
  std::vector<std::string> answers = Answers();
  if (answers == _shownAnswers) return;
  _shownAnswers = std::move(answers);
  _answers->Clear();
  for (const std::string& answer : _shownAnswers) _answers->Add(answer, {});
}

void AdvertisementConsoleLayout::ShowOnly(const std::string& level) {
  // "All" is no level, so the parse gives none and the filter is off.
  _onlyLevel = TryParse<Level>(level);
  _lines->Clear();
  // Makes every line still held count as new, so the next update fills the emptied list through
  // the new filter.
  _eventCount = 0;
}

void AdvertisementConsoleLayout::ClearConsole() {
  AdvertisementConsole::ClearConsole();
  // The list has its own lines, and emptying the console alone would leave them on the page.
  _lines->Clear();
}

void AdvertisementConsoleLayout::OnReceiveInputOnLaunchToggle(bool state) {
  if (const Ref<ContentTab> tab = Dashboard::GetContent<AdvertisementConsole>()) tab->UpdatePrewarmState(state);
}

void AdvertisementConsoleLayout::ToggleDrawer() {
  if (CrossPromoDrawer::IsInstanceNull() || !CrossPromoDrawer::Instance().Controller())
    return AdvertisementConsole::LogMessage(Level::WARNING, "There is no drawer now");
  // Read before the change, and so also the key to the message: a drawer that was visible is now
  // away.
  const bool isVisible = CrossPromoDrawer::Instance().Controller()->Ui().IsVisible();
  CrossPromoDrawer::Instance().SetVisible(!isVisible);
  AdvertisementConsole::LogMessage(Level::SUCCESS, isVisible ? "The drawer is away" : "The drawer is back");
}

void AdvertisementConsoleLayout::CompleteGameLoop() {
  if (CrossPromoDrawer::IsInstanceNull())
    return AdvertisementConsole::LogMessage(Level::WARNING, "There is no drawer now");
  CrossPromoDrawer::Instance().GameLoopCompleted();
  AdvertisementConsole::LogMessage(Level::SUCCESS, "The drawer counts one game loop more");
}

void AdvertisementConsoleLayout::EndWhatHangs() {
  for (const Ref<AdWrapper>& service : AdvertisementHelper::RegisteredServices()) service->TriggerTimedCleanUp();
}

void AdvertisementConsoleLayout::BeginAnew() {
  AdvertisementHelper::ResetAll();
  // Listening comes between the two so that what Initialize sets off is heard, even if the reset
  // has dropped the handlers.
  GetConsole().Listen();
  AdvertisementHelper::Initialize();
}

// Builds the answers as plain texts, which OnUpdate can compare with those shown. The text field
// is read each time, so another place typed there appears at the next round.
std::vector<std::string> AdvertisementConsoleLayout::Answers() const {
  using namespace AdvertisementHelper;
  const AdvertisementHelperConfiguration& settings = AdvertisementHelper::Configuration();
  const std::string& place = _place->Text();
  const Ref<AdWrapper> last = LastSuccessfulAdService();
  const auto yesOrNo = [](bool is) { return is ? "yes" : "no"; };
  std::vector<std::string> lines{
      Format("The server has answered: {0}. Something may show: {1}", yesOrNo(Initialized()),
             yesOrNo(AreAdvertisementsEnabled())),
      Format("{0} could show now: {1}. Reward: {2} {3}", place, yesOrNo(CanShowAdvertisement(place)),
             GetRewardCurrencyValue(place), GetRewardCurrencyType(place)),
      Format("Shown last by: {0}. Also in earlier runs: {1}", last ? last->ModuleKey() : "nobody",
             LastServedService().empty() ? "nobody" : LastServedService()),
      Format("Something shows now: {0}. Last in this run at: {1}", yesOrNo(IsAdBeingDisplayed()),
             AdvertisementStatusHandler::LocationsServed()[0]),
      Format("Parents are told: {0}. Due: {1}", Types::NameOf(settings.WarningViewAction),
             yesOrNo(IsAdvertisementWarningDue())),
      Format("Below {0} years: {1}. Asked for the year in this country: {2}", settings.AdulthoodAge,
             yesOrNo(IsUnderage()), yesOrNo(IsAdvertisementMixedAudienceGateEnabledByCountry())),
      Format("Parents may switch them off: {0}. The server wants that after a wrong answer: {1}",
             yesOrNo(CanToggleAdvertisement()), yesOrNo(ShouldRemoveAdvertisementOnAgeGateFail())),
  };
  // The singletons are asked whether they exist before they are used; without one its line is left
  // out, so the number of lines varies.
  if (const auto drawer = CrossPromoDrawer::IsInstanceNull() ? nullptr : CrossPromoDrawer::Instance().Controller())
    lines.push_back(Format("The drawer has a place here: {0}. It is {1}", yesOrNo(drawer->IsActive()),
                           Types::NameOf(drawer->CurrentState())));
  if (!RateThisAppManager::IsInstanceNull()) lines.push_back(RateThisAppManager::Instance().ToString());
  if (!RemoveAdsBannerOverrideKey().empty()) lines.push_back("Banner: " + RemoveAdsBannerOverrideKey());
  if (IsCacheRefreshing()) lines.emplace_back("All places are being tried");
  // One line for each place of each service: two services with three places each add six.
  for (const Ref<AdWrapper>& service : RegisteredServices())
    for (const AdConfig::AdEntry& entry : service->Configuration()->Locations())
      lines.push_back(Format("{0} {1} ({2}): {3}", service->ModuleKey(), entry.Location, entry.Type,
                             Types::NameOf(service->CacheStatusOf(entry))));
  return lines;
}
