/*
 * Drives the advertisement helper from request to answer against a scripted service. Start
 * registers that service under two names and plays the server's replies; a request then passes
 * through the helper to a FairHandler, which asks the static Next how to behave and reports back,
 * and the tests listen to the helper's events. Next, IsReady, Starts and IsNetwork are static and
 * shared by both services, so the fixture sets them back before each test. Two kinds of time are
 * kept apart: frames move the game's time, while the calendar moves only when a test assigns Now.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "device/recording_host.h"
#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/ads/services/timed_ads.h"
#include "game/core/game_run_fixture.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "object/random.h"
#include "object/type.h"
#include "scene/scenes.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Both registered services use this type, so they differ only in the name they are registered
// under and in the replies they get.
class FairConfiguration : public AdWrapperConfiguration {
  std::string Key() const override { return "Fair"; }
};

// How a service answers: at once, after some frames, more than once, or never.
enum class Manner { AtOnce, Late, Twice, Fails, Never, StaysOpen };

// Plays one request to an advertisement service. Loading and showing both go through Begin, which
// picks a Manner, and Report, which turns it into the answer for a load or for a show.
class FairHandler : public AdHandler {
 public:
  // Called once for each load and once for each show, so a test that hands out a list of manners
  // uses them up in the order in which the service is called.
  static inline std::function<Manner()> Next;
  // Counts living handlers, so that a test can check that none outlives its request.
  static inline int Alive = 0;
  FairHandler() { ++Alive; }
  ~FairHandler() override { --Alive; }

 protected:
  void LoadInterstitialAd(const std::string&) override { Begin(false); }
  void LoadVideoAd(const std::string&) override { Begin(false); }
  void LoadRewardedAd(const std::string&) override { Begin(false); }
  void LoadHubButtonAd(const std::string&) override { Begin(false); }
  void CallService() override {
    // Begin may answer within this very call, so the base class does its part first.
    AdHandler::CallService();
    Begin(true);
  }
  void OnUpdate() override {
    // A Late answer set to 3 is given in the third update from then; afterwards the counter rests
    // at 0 and nothing more is reported.
    if (_framesLeft > 0 && --_framesLeft == 0) Report();
    AdHandler::OnUpdate();
  }

 private:
  // AtOnce, Twice, Fails and StaysOpen report before this returns, Late leaves it to OnUpdate, and
  // Never does nothing, so that only the caller's own time limit can end the request. Twice sends
  // the same answer again straight away, which the caller has to survive without answering its own
  // listeners twice.
  void Begin(bool isShow) {
    _isShow = isShow;
    _manner = Next();
    if (_manner == Manner::Late) _framesLeft = 3;
    if (_manner != Manner::Late && _manner != Manner::Never) Report();
    if (_manner == Manner::Twice) Report();
  }
  void Report() {
    const auto none = AdRewardInfo::RewardResult::None;
    if (_manner == Manner::Fails) return _isShow ? AdShowFailed(none) : CacheFailed("");
    if (!_isShow) return CacheSuccess("");
    // A show is first reported as displayed and then as a success. StaysOpen stops in between and
    // so looks like an advertisement that nobody closes; for a load it succeeds like AtOnce.
    SendServiceStatus(AdvertisementServiceStatus::AdDisplayed);
    if (_manner != Manner::StaysOpen) AdShowSuccess(AdRewardInfo::RewardResult::RewardSucces);
  }
  Manner _manner = Manner::AtOnce;
  bool _isShow = false;
  int _framesLeft = 0;
};

class FairService : public AdWrapper {
 public:
  // Without a value the service does not say whether something is loaded, and the show goes ahead;
  // false makes it fail with NO_AD_CACHED.
  static inline std::optional<bool> IsReady = std::nullopt;
  static inline int Starts = 0;
  // What IsAdsSDK answers for both services. The reward tests set it before Start, so that it
  // holds from registration on.
  static inline bool IsNetwork = false;
  void Initialize() override {
    AdWrapper::Initialize();
    // Only a start that the base class has accepted is counted and completed; a call that leaves
    // Initialized() false changes nothing here.
    if (Initialized()) ++Starts, SetInitComplete();
  }
  std::optional<bool> IsInterstitialLoaded(const AdConfig::AdEntry&) override { return IsReady; }
  std::optional<bool> IsVideoAdLoaded(const AdConfig::AdEntry&) override { return IsReady; }
  std::optional<bool> IsRewardAdLoaded(const AdConfig::AdEntry&) override { return IsReady; }
  bool IsAdsSDK() const override { return IsNetwork; }

 protected:
  AdHandler& CreateInstance() override { return MakeHandler<FairHandler>(); }
  Handle<AdWrapperConfiguration> GetWrapperConfiguration() override {
    return DynamicConfiguration::Create<FairConfiguration>();
  }
};

// Names collects the name of each event in order, while Last keeps only the parameters of the
// latest one, so checks on Last depend on which event was sent last.
struct EventNames : Object, IEventHandler {
  std::vector<std::string> Names;
  TelemetryParameters Last;
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Names.push_back(name);
    Last = parameters;
  }
};

class AdvertisingTest : public testing::Test, public AssetFixture {
 protected:
  // Builds two scenes with one View each and a flow that starts on MAP and can go to ROOM, then
  // lets some frames pass so that a test begins with a screen in front. That matters because a
  // show is tied to the screen that asked for it.
  AdvertisingTest() {
    for (const char* name : {"Map", "Room"})
      Add<SceneSource>("scenes/" + std::string(name),
                       R"({ "objects": [{ "name": ")" + std::string(name) + R"(", "components": { "View": {} } }] })");
    Use({"scenes/Map", "scenes/Room"});
    FlowDefinitions definitions;
    definitions.Add(R"(<flow><view key="MAP" name="Map"/><view key="ROOM" name="Room"/>
      <action key="GO_TO_ROOM" view="ROOM"/></flow>)");
    FlowManager::Instance().SetDefinitions(std::move(definitions));
    FlowManager::Instance().Initialize("", "", "MAP");
    FlowManager::Instance().Launch();
    Frame(8);
    // Static members keep what the test before has left in them, including a lambda that refers to
    // its local variables.
    FairHandler::Next = [] { return Manner::AtOnce; };
    FairService::IsReady = std::nullopt;
    FairService::Starts = 0;
    FairService::IsNetwork = false;
    // The clock reads Now afresh on each call, so a test changes the date simply by assigning to
    // it.
    DateTime::SetClock([this] { return Now; });
  }
  // The clock's lambda holds this fixture's pointer and must not outlive it.
  ~AdvertisingTest() override { DateTime::SetClock({}); }

  // Plays a server's answer. The content goes in first, so that whatever runs when the response is
  // announced already finds the new values.
  static void Reply(DynamicConfiguration& configuration, const std::string& content) {
    TakeContent(configuration, content);
    configuration.ServerResponseReceived(&configuration);
  }
  // Dereferences the result at once, so the name must have been registered before.
  static AdWrapper& Service(const char* name = "FAIR") { return *AdvertisementHelper::GetAdServiceFromName(name); }

  // Two services; the second serves nothing unless it is told to. Neither is on its first launch.
  void Start(const std::string& places, const std::string& settings = "", const std::string& scheduler = "") {
    // The key is the registered name followed by _FirstLaunch. It is saved before the services
    // start; otherwise their places would be refused with FIRST_LAUNCH_CHECK_FAILED.
    SaveManager::Instance().Save("FAIR_FirstLaunch", false);
    SaveManager::Instance().Save("MARKET_FirstLaunch", false);
    AdWrapper::RegisterService<FairService>("FAIR");
    AdWrapper::RegisterService<FairService>("MARKET");
    AdvertisementHelper::Initialize();
    // The extra text begins with a comma and is appended last, so a key repeated in it replaces
    // the one given here: CooldownIntervals of 20 in the timer test wins over 0. The list says
    // Fair while the service is registered as FAIR; case makes no difference.
    Reply(AdvertisementHelper::Configuration(),
          R"({ "Enabled": true, "CooldownIntervals": { "0": 0 }, "ListOfAdServices": ["Fair", "Market"])" + scheduler +
              "}");
    Reply(*Service("MARKET").Configuration(), R"({ "Enabled": false })");
    // The short wait time lets a handler that never answers be given up within the frames the
    // tests allow.
    Reply(*Service().Configuration(),
          R"({ "Enabled": true, "AdHandlerWaitTime": 1, "Locations": [)" + places + "]" + settings + "}");
  }
  // Describes a place that would show each time. Anything in more comes after the defaults and
  // overrides them, as a second PaidFrequency of 3 does with the 1.
  static std::string Place(const std::string& name, const std::string& more = "") {
    return R"({ "Location": ")" + name + R"(", "Type": "Interstitial", "Enabled": true, "PaidFrequency": 1)" + more +
           "}";
  }
  // Returns the broken rules as combined flags. Attempt 0 stands for getting ready, and higher
  // numbers for the count of shows asked for.
  static int Rules(const std::string& location, int attempt = 0, const std::string& prefix = "", bool ignores = false) {
    return Service().CanShowInterstitial({.Location = location, .LocationPrefix = prefix, .IgnoreTimers = ignores},
                                         attempt);
  }
  // Whether it was shown.
  static bool Show(const std::string& location) {
    Object listener;
    std::optional<bool> isShown;
    // The listeners are added before the request, since a refusal may be answered within the call.
    // They write to a local variable and are therefore removed before returning.
    AdvertisementHelper::OnAdSuccess.Add(&listener, [&] { isShown = true; });
    AdvertisementHelper::OnAdFailure.Add(&listener, [&] { isShown = false; });
    AdvertisementHelper::ShowAdvertisement(location);
    for (int i = 0; i < 600 && !isShown; ++i) Frame();
    AdvertisementHelper::OnAdSuccess.RemoveAll(&listener);
    AdvertisementHelper::OnAdFailure.RemoveAll(&listener);
    // Throws if no answer came within 600 frames, so a request that is never answered fails the
    // test instead of passing for a refusal.
    return isShown.value();
  }

  // One single long frame: it moves the game's timers but not the calendar in Now.
  static void Pass(float seconds) { GameRun::Frames(1, seconds); }

  GameRun game;
  DateTime Now = *DateTime::FromDate(2026, 12, 18, 12);
};

// Each place is made to break one rule, and the exact flags are compared, so an additional broken
// rule would be noticed too.
TEST_F(AdvertisingTest, EachBrokenRuleHasItsFlag) {
  Start(Place("Map") + "," + Place("Third", R"(, "PaidFrequency": 3)") + "," +
            Place("Never", R"(, "PaidFrequency": 0)") + "," + Place("Off", R"(, "Enabled": false)") + "," +
            Place("Door", R"(, "LocationPrefix": "P")") + "," +
            Place("Key", R"(, "RequiredKeys": { "Theme": "sea" })") + "," +
            Place("Number", R"(, "RequiredKeys": { "Level": 0 })") + "," +
            Place("Paid", R"(, "Type": "Reward", "MaxAdsPerDay": 3)") + "," + Place("Free", R"(, "MaxAdsPerDay": 0)") +
            "," + Place("Free", R"(, "Type": "Reward", "MaxAdsPerDay": 3)"),
        R"(, "MinutesBeforeFirstAd": 2, "SecondsBeforeFirstAdForSession": 30, "IgnoreTimeLocations": ["Free"])");
  PlayTimeTrackerEvents::Initialize();
  // No time has been played yet, so both the 2 minutes and the session's 30 seconds are missing,
  // and both flags are returned together.
  EXPECT_EQ(Rules("Map"),
            AdWrapper::SHOW_MINUTES_BEFORE_FIRST_AD_FAILED | AdWrapper::SESSION_PLAY_TIME_BEFORE_FIRST_AD_FAILED);
  EXPECT_EQ(Rules("Map", 0, "", true), AdWrapper::SUCCESS) << "timers are ignored";
  // Two updates of the play time and the 30 seconds after them satisfy both limits.
  PlayTimeTrackerEvents::UpdatePlayTimeTelemetry();
  PlayTimeTrackerEvents::UpdatePlayTimeTelemetry();
  Pass(30);
  EXPECT_EQ(Rules("Map"), AdWrapper::SUCCESS);

  // With a frequency of 3, attempt 2 is refused and attempt 3 is due. A frequency of 0 is never
  // due, even for attempt 0.
  EXPECT_EQ(Rules("Third", 2), AdWrapper::FREQUENCY_CHECK_FAILED);
  EXPECT_EQ(Rules("Third", 3), AdWrapper::SUCCESS);
  EXPECT_EQ(Rules("Third", 0), AdWrapper::SUCCESS) << "getting ready is no attempt";
  EXPECT_EQ(Rules("Never", 0), AdWrapper::FREQUENCY_CHECK_FAILED);
  EXPECT_EQ(Rules("Off"), AdWrapper::NO_ADS_IN_LOCATION_ENABLED);
  EXPECT_EQ(Rules("Elsewhere"), AdWrapper::NO_ADS_IN_LOCATION_ENABLED);
  EXPECT_EQ(Rules("Door", 0, "P"), AdWrapper::SUCCESS);
  EXPECT_EQ(Rules("Door", 0, "Q"), AdWrapper::LOCATION_PREFIX_UNDEFINED);
  EXPECT_EQ(Rules("Map", 0, "Q"), AdWrapper::SUCCESS) << "it has none, which fits any";

  SaveManager& saves = SaveManager::Instance();
  // A required key must have been saved with the same value: Theme is missing at first and fits
  // once it is "sea".
  EXPECT_EQ(Rules("Key"), AdWrapper::REQUIRED_KEY_CHECK_FAILED);
  saves.Save("Theme", "sea");
  saves.Save("Level", "high");
  EXPECT_EQ(Rules("Key"), AdWrapper::SUCCESS);
  EXPECT_EQ(Rules("Number"), AdWrapper::REQUIRED_KEY_CHECK_FAILED) << "a text is no number";
  saves.Save("Level", 0);
  EXPECT_EQ(Rules("Number"), AdWrapper::SUCCESS);

  // With 3 shown today, a limit of 3 is reached. A limit of 0 means none, so the first entry for
  // Free passes although the second has reached its limit.
  saves.Save("AdsShownTodayCount", 3);
  EXPECT_EQ(Rules("Paid"), AdWrapper::MAX_ADS_SHOWN_TODAY);
  EXPECT_EQ(Rules("Free"), AdWrapper::SUCCESS) << "an entry without a limit stands first";

  VantorInternetReachability::Instance().SetNetworkReachability(0);
  EXPECT_EQ(Rules("Map"), AdWrapper::INTERNET_UNREACHABLE);
  Reply(*Service().Configuration(), R"({ "Enabled": false, "MinutesBeforeFirstAd": 0 })");
  EXPECT_EQ(Rules("Map"), AdWrapper::INTERNET_UNREACHABLE | AdWrapper::ADVERTISEMENT_DISABLED);
}

// Here no first-launch flag is saved beforehand, so the service takes this run for its first. It
// also checks that a service waits for the helper's answer even when its own has come.
TEST_F(AdvertisingTest, NothingShowsInTheFirstRunButWhatWasTapped) {
  AdWrapper::RegisterService<FairService>("FAIR");
  AdvertisementHelper::Initialize();
  Reply(*Service().Configuration(),
        R"({ "Enabled": true, "Locations": [)" + Place("Map") + "," + Place("MapHubButton") + "] }");
  EXPECT_EQ(FairService::Starts, 0) << "the scheduler has no answer yet";
  Reply(AdvertisementHelper::Configuration(),
        R"({ "Enabled": true, "CooldownIntervals": {}, "ListOfAdServices": ["FAIR"] })");
  EXPECT_EQ(FairService::Starts, 1) << "whichever answer comes first";
  // The two entries differ only in their names, so it is the name with HubButton that lifts the
  // rule of the first launch.
  EXPECT_EQ(Rules("Map"), AdWrapper::FIRST_LAUNCH_CHECK_FAILED);
  EXPECT_EQ(Rules("MapHubButton"), AdWrapper::SUCCESS);
  // The flag is already cleared for the next run, while the present run still counts as the first.
  EXPECT_FALSE(SaveManager::Instance().Load("FAIR_FirstLaunch", true));
}

// Map has an interval of its own of 60 seconds, and 20 seconds hold for all places. Room has only
// the second to wait for.
TEST_F(AdvertisingTest, TimersHoldBackAPlaceAndAllOthers) {
  Start(Place("Map", R"(, "SecondsBetweenInterstitials": 60)") + "," + Place("Room"), "",
        R"(, "CooldownIntervals": { "0": 20 })");
  EXPECT_TRUE(Show("Map"));
  EXPECT_EQ(Rules("Room"), AdWrapper::GLOBAL_TIMER_FAILED);
  // The timers must follow the game's time, or setting the date forward would end every wait.
  Now = Now + 1e9;  // somebody has set the clock
  EXPECT_EQ(Rules("Room"), AdWrapper::GLOBAL_TIMER_FAILED);
  Pass(20);
  EXPECT_EQ(Rules("Room"), AdWrapper::SUCCESS);
  // 20 and 39 make 59 seconds, one short of Map's 60; the next second completes them.
  Pass(39);
  EXPECT_EQ(Rules("Map"), AdWrapper::AD_TIMER_FAILED);
  Pass(1);
  EXPECT_EQ(Rules("Map"), AdWrapper::SUCCESS);
}

// Once A has shown, B and C are to be skipped. C has a second entry that is white listed, and
// through that one it still shows.
TEST_F(AdvertisingTest, OnePlaceHoldsBackAnother) {
  Start(
      Place("A") + "," + Place("B") + "," + Place("C") + "," + Place("C", R"(, "IsWhiteListed": true)"), "",
      R"(, "ConditionalLocations": [{ "LocationsCheckedForCondition": ["A"], "SkipDisplayForTheseLocations": ["B", "C"],
             "ServicesToCheck": [] }])");
  EXPECT_EQ(Rules("B"), AdWrapper::SUCCESS);
  EXPECT_TRUE(Show("A"));
  EXPECT_EQ(Rules("B"), AdWrapper::CONDITIONAL_LOCATION_SHOWN);
  EXPECT_TRUE(Show("C"));
  EXPECT_TRUE(Show("A"));
  // The latest show stands first and no place is listed twice: A, C and A again leave A before C.
  EXPECT_THAT(AdvertisementStatusHandler::LocationsServed(), ElementsAre("A", "C", "DEFAULT"));
}

// A refused show still moves the count on: visits 1 and 2 are refused, 3 is due, and the count
// goes on to 6 and 9. Each visit also gets the place ready first, as a screen would.
TEST_F(AdvertisingTest, APlaceDueEveryThirdTimeCountsOnlyShows) {
  Start(Place("Map", R"(, "PaidFrequency": 3)"));
  std::vector<int> shown;
  for (int visit = 1; visit <= 9; ++visit) {
    AdvertisementHelper::PreloadAdvertisement("Map");
    Frame(5);
    if (Show("Map")) shown.push_back(visit);
  }
  EXPECT_THAT(shown, ElementsAre(3, 6, 9));
}

// Only the parents' switch changes between the checks, so it alone decides, both for showing and
// for whether getting ready is worth while.
TEST_F(AdvertisingTest, ParentsHaveTheLastWord) {
  Start(Place("Map"), "", R"(, "CanToggleAdvertisement": true)");
  EXPECT_TRUE(AdvertisementHelper::CanToggleAdvertisement());
  UserPreferences::SetAdvertisementsEnabled(false);
  EXPECT_FALSE(Show("Map"));
  EXPECT_FALSE(AdvertisementHelper::CanShowAdvertisement("Map"));
  UserPreferences::SetAdvertisementsEnabled(true);
  EXPECT_TRUE(Show("Map"));
}

// The show is asked for on MAP but has to queue behind a slow preload, and by its turn ROOM is in
// front. The refusal must still reach the listeners, once as failure and once as result.
TEST_F(AdvertisingTest, NothingOpensOverAScreenThatDidNotAsk) {
  Start(Place("Map"));
  FairHandler::Next = [] { return Manner::Late; };
  AdvertisementHelper::PreloadAdvertisement("Map");
  std::vector<std::string> heard;
  Object listener;
  AdvertisementHelper::OnAdSuccess.Add(&listener, [&] { heard.push_back("success"); });
  AdvertisementHelper::OnAdFailure.Add(&listener, [&] { heard.push_back("failure"); });
  AdvertisementHelper::OnAdResult.Add(&listener, [&] { heard.push_back("result"); });
  FairHandler::Next = [] { return Manner::Never; };
  AdvertisementHelper::ShowAdvertisement("Map");  // waits for the other request
  FlowManager::Instance().TriggerAction("GO_TO_ROOM");
  Frame(90);
  EXPECT_THAT(heard, ElementsAre("failure", "result"));
}

// A thousand requests in all. Whatever services do, each gets one answer, in the order of asking.
TEST_F(AdvertisingTest, EachRequestGetsOneAnswerInOrder) {
  // FAIR serves A and B, and MARKET is then switched on for B alone, so B has two services taking
  // turns, A has one and C has none.
  Start(Place("A") + "," + Place("B"), "", R"(, "PriorityType": "Cycle", "BaseTimedAdCooldown": 0)");
  Reply(
      *Service("MARKET").Configuration(),
      R"({ "Enabled": true, "AdHandlerWaitTime": 1, "PreloadOnInitialize": true, "Locations": [)" + Place("B") + "] }");
  std::vector<std::string> asked, answered;
  Object listener;
  // The place is read from the helper inside the event, so it must still be set when success or
  // failure is announced.
  const auto shown = [&] { answered.push_back("show " + AdvertisementHelper::LocationBeingShown()); };
  AdvertisementHelper::OnAdSuccess.Add(&listener, shown);
  AdvertisementHelper::OnAdFailure.Add(&listener, shown);
  int results = 0;
  AdvertisementHelper::OnAdResult.Add(&listener, [&] { ++results; });
  AdvertisementHelper::OnPreloadResult.Add(
      &listener, [&](bool, const std::string& place) { answered.push_back("preload " + place); });
  const auto ask = [&] {
    const std::string place(1, "ABC"[Random::Range(0, 3)]);  // nobody serves C
    const bool isShow = Random::Range(0, 2) == 0;
    asked.push_back((isShow ? "show " : "preload ") + place);
    isShow ? AdvertisementHelper::ShowAdvertisement(place) : AdvertisementHelper::PreloadAdvertisement(place);
  };
  for (uint32_t seed = 1; seed <= 10; ++seed) {
    Random::Seed(seed);
    // The upper bound is exclusive, so this draws AtOnce to Never. StaysOpen is left out because
    // such a show would not end by itself.
    FairHandler::Next = [] { return Manner(Random::Range(0, 5)); };
    for (int i = 0; i < 100; ++i) {
      ask();
      // Between 0 and 3 frames pass before the next request, so that requests pile up behind slow
      // ones.
      game.Frames(Random::Range(0, 4), 0.1f);
    }
    for (int i = 0; i < 20000 && answered.size() < asked.size(); ++i) game.Frames(1, 1);
    // Both lists run on over all seeds. The test stops at the first difference, since each later
    // comparison would fail as well.
    ASSERT_EQ(answered, asked) << "seed " << seed;
  }
  // OnAdResult must come once for each show and not at all for a preload.
  EXPECT_EQ(results, int(std::ranges::count_if(asked, [](const std::string& text) { return text[0] == 's'; })));
  game.Frames(3);
  EXPECT_EQ(FairHandler::Alive, 0);
}

// The first entry fails and the one with Priority 1 takes its place, so one show yields both a
// failure report and the reports of a success.
TEST_F(AdvertisingTest, ReportsNamePlaceServiceAndError) {
  Start(Place("Map") + "," + Place("Map", R"(, "Priority": 1, "Type": "Video")"));
  EventNames events;
  VantorTelemetry::AddEventHandler(Ref<IEventHandler>(&events, events));
  std::vector<Manner> manners{Manner::Fails, Manner::AtOnce};
  FairHandler::Next = [&] {
    const Manner next = manners.front();
    manners.erase(manners.begin());
    return next;
  };
  EXPECT_TRUE(Show("Map")) << "the second entry, in the next frame";
  EXPECT_THAT(events.Names, testing::IsSupersetOf({"ADFAILED", "ADIMPRESSION.VIDEO.MAP.FAIR", "ADIMPRESSION.FAIR",
                                                   "ADIMPRESSION", "CompleteAd"}));
  EXPECT_EQ(events.Last.at("location_name"), "Map");
  EXPECT_EQ(events.Last.at("provider"), "FAIR");
  EXPECT_EQ(events.Last.at("view"), "Map");
  // The count goes to Video, the type of the entry that did show.
  EXPECT_EQ(SaveManager::Instance().Load("VIDEO_WATCHED_COUNT", 0), 1);

  events.Names.clear();
  // The list of manners is used up by now, so this request must be refused before any handler is
  // called.
  FairService::IsReady = false;
  EXPECT_FALSE(Show("Map"));
  EXPECT_EQ(events.Last.at("error_code"), "NO_AD_CACHED");
}

// Both services offer the same place, and the first letters of those that served it must
// alternate. The last name is also saved, so that a later run can know it.
TEST_F(AdvertisingTest, ServicesTakeTurns) {
  Start(Place("Map"), "", R"(, "PriorityType": "cycle")");
  Reply(*Service("MARKET").Configuration(), R"({ "Enabled": true, "Locations": [)" + Place("Map") + "] }");
  std::string served;
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(Show("Map"));
    served += AdvertisementHelper::LastServedService()[0];
  }
  EXPECT_EQ(served, "FMFM");
  EXPECT_EQ(SaveManager::Instance().Load("LAST_SUCCESSFUL_SERVICE", ""), "MARKET");
}

// Two rewards are allowed in a day. The third preload answers that there is none, and the show
// after it gives no reward.
TEST_F(AdvertisingTest, RewardsComeFromNetworksAndSoManyTimesADay) {
  FairService::IsNetwork = true;
  Start(Place("Coins", R"(, "Type": "Reward", "MaxAdsPerDay": 2, "CurrencyValue": 5, "CurrencyType": "Coins")"));
  EXPECT_EQ(AdvertisementHelper::GetRewardCurrencyValue("Coins"), 5);
  EXPECT_EQ(AdvertisementHelper::GetRewardCurrencyType("Elsewhere"), "None");
  std::vector<std::string> heard;
  Object listener;
  AdvertisementHelper::OnRewardPreloadResult.Add(
      &listener, [&](bool isReady, const std::string&) { heard.push_back(isReady ? "ready" : "none"); });
  AdvertisementHelper::OnAdRewardResult.Add(&listener,
                                            [&](AdRewardInfo::RewardResult result, const AdRewardInfo& reward) {
                                              // Other results are skipped, so only rewards really
                                              // granted appear in the list.
                                              if (result == AdRewardInfo::RewardResult::RewardSucces)
                                                heard.push_back(reward.CurrencyType);
                                            });
  for (int i = 0; i < 3; ++i) {
    AdvertisementHelper::PreloadRewardAdvertisement("Coins");
    Frame(5);
    AdvertisementHelper::ShowRewardAdvertisement("Coins");
    Frame(5);
  }
  EXPECT_THAT(heard, ElementsAre("ready", "Coins", "ready", "Coins", "none"));
  // 25 hours lead to another date whatever the hour. The daily limit follows the calendar, unlike
  // the timers between shows.
  Now = Now + 25 * 3600;
  EXPECT_EQ(Rules("Coins"), AdWrapper::SUCCESS) << "a new day";
}

// Two entries share a place. Before anything is ready the first one listed counts, 5 Coins;
// getting ready begins with the lower Priority number, so afterwards the offer is 9 Time.
TEST_F(AdvertisingTest, TheRewardIsThatOfWhatWasMadeReadyLast) {
  FairService::IsNetwork = true;
  const auto reward = [](int priority, int value, const char* currency) {
    return Place("Coins", R"(, "Type": "Reward", "Priority": )" + std::to_string(priority) + R"(, "CurrencyValue": )" +
                              std::to_string(value) + R"(, "CurrencyType": ")" + currency + '"');
  };
  Start(reward(2, 5, "Coins") + "," + reward(1, 9, "Time"));
  const auto offer = [] {
    return std::to_string(AdvertisementHelper::GetRewardCurrencyValue("Coins")) +
           AdvertisementHelper::GetRewardCurrencyType("Coins");
  };
  EXPECT_EQ(offer(), "5Coins");
  AdvertisementHelper::PreloadRewardAdvertisement("Coins");
  Frame(5);
  EXPECT_EQ(offer(), "9Time");
}

// A fails, B never answers and C answers late, which gives FAILED, FAILED and SUCCESS. LikeC has
// the same Id as C and shares its status without a call of its own; Off is disabled and stays
// UNKNOWN although its Id is the same.
TEST_F(AdvertisingTest, EachPlaceIsTriedAnew) {
  Start(Place("A", R"(, "Id": "1")") + "," + Place("B", R"(, "Id": "2")") + "," + Place("C", R"(, "Id": "3")") + "," +
        Place("LikeC", R"(, "Id": "3")") + "," + Place("Off", R"(, "Id": "3", "Enabled": false)"));
  std::vector<Manner> manners{Manner::Fails, Manner::Never, Manner::Late};
  FairHandler::Next = [&] {
    // Only three calls are provided for; a fourth would throw here.
    const Manner next = manners.at(0);
    manners.erase(manners.begin());
    return next;
  };
  AdvertisementHelper::RefreshCache();
  EXPECT_TRUE(AdvertisementHelper::IsCacheRefreshing());
  Frame(120);
  EXPECT_FALSE(AdvertisementHelper::IsCacheRefreshing());
  std::vector<AdWrapper::eCacheStatus> statuses;
  for (const AdConfig::AdEntry& entry : Service().Configuration()->Locations())
    statuses.push_back(Service().CacheStatusOf(entry));
  using enum AdWrapper::eCacheStatus;
  EXPECT_THAT(statuses, ElementsAre(FAILED, FAILED, SUCCESS, SUCCESS, UNKNOWN));
}

// An advertisement that stays open can be ended in two ways, and listeners hear different answers:
// the timed clean-up counts it as a success, while ResetAll makes it a failure.
TEST_F(AdvertisingTest, WhatHangsCanBeEnded) {
  Start(Place("Map"), R"(, "AdHandlerCleanupTimer": 5)");
  FairHandler::Next = [] { return Manner::StaysOpen; };
  std::vector<std::string> heard;
  Object listener;
  AdvertisementHelper::OnAdSuccess.Add(&listener, [&] { heard.push_back("success"); });
  AdvertisementHelper::OnAdFailure.Add(&listener, [&] { heard.push_back("failure"); });
  AdvertisementHelper::OnPreloadResult.Add(
      &listener, [&](bool isReady, const std::string&) { heard.push_back(isReady ? "ready" : "none"); });
  AdvertisementHelper::ShowAdvertisement("Map");
  // The wait time of 1 ends only what gives no sign; what is being displayed may stay open far
  // longer.
  Frame(600);
  EXPECT_TRUE(AdvertisementHelper::IsAdBeingDisplayed());
  Service().TriggerTimedCleanUp();
  // The clean-up timer of 5 must not run out within 240 frames, but within the 90 that follow.
  Frame(240);
  EXPECT_THAT(heard, IsEmpty());
  Frame(90);
  EXPECT_THAT(heard, ElementsAre("success"));
  EXPECT_FALSE(AdvertisementHelper::IsAdBeingDisplayed());

  AdvertisementHelper::ShowAdvertisement("Map");
  AdvertisementHelper::PreloadAdvertisement("Map");
  Frame(5);
  AdvertisementHelper::ResetAll();
  // ResetAll answers both the open show and the waiting preload before it returns, in the order of
  // asking, with no frame in between.
  EXPECT_THAT(heard, ElementsAre("success", "failure", "none"));
  EXPECT_FALSE(Show("Map")) << "the server has not answered";
  Frame();
  EXPECT_EQ(FairHandler::Alive, 0);
  AdvertisementHelper::Initialize();
  // Only the helper needs a new answer from the server. The services were kept with their
  // configurations, so Map can show again.
  Reply(AdvertisementHelper::Configuration(), R"({ "Enabled": true, "ListOfAdServices": ["Fair"],
    "CooldownIntervals": { "0": 0 } })");
  FairHandler::Next = [] { return Manner::AtOnce; };
  EXPECT_TRUE(Show("Map"));
}

// An event asks for a show only if the server lists it: ExitRoom is not listed. ADIMPRESSION is
// listed but refused all the same; it is also the name of a report that a show itself sends.
TEST_F(AdvertisingTest, AReportedEventMayBeAPlace) {
  Start(Place("EnterRoom"), "", R"(, "ListOfEnabledTelemetryLocations": ["EnterRoom", "ADIMPRESSION"])");
  EventNames events;
  VantorTelemetry::AddEventHandler(Ref<IEventHandler>(&events, events));
  // Nothing has been served yet, so the report gives UNKNOWN for the service as well as for the
  // type.
  AdvertisementHelper::OnAdPromptShown("ADVERTISEMENT_WARNING");
  EXPECT_THAT(events.Names, ElementsAre("ADPROMPT.UNKNOWN.ADVERTISEMENT_WARNING.UNKNOWN"));
  EXPECT_FALSE(AdvertisementHelper::ShowTelemetryInterstitial("ExitRoom"));
  EXPECT_FALSE(AdvertisementHelper::ShowTelemetryInterstitial("ADIMPRESSION"));
  EXPECT_TRUE(AdvertisementHelper::ShowTelemetryInterstitial("EnterRoom"));
  Frame(5);
  EXPECT_EQ(AdvertisementHelper::LastSuccessfulAdService(), Ref<AdWrapper>(Service()));

  // The secondary name is appended to that of the service that showed last, which makes
  // FAIR.GUEST.
  AdvertisementHelper::SetSecondaryAdService("GUEST");
  AdvertisementHelper::OnAdPromptShown("ADVERTISEMENT_WARNING");
  EXPECT_EQ(events.Names.back(), "ADPROMPT.UNKNOWN.ADVERTISEMENT_WARNING.FAIR.GUEST");
  AdvertisementHelper::ShowAdvertisement("EnterRoom");
  Frame(5);
  EXPECT_THAT(events.Names, testing::Contains("ADIMPRESSION.INTERSTITIAL.ENTERROOM.FAIR")) << "named in one report";
}

// The cooldown of 5 starts with a show, so 600 frames without one make nothing ready. After the
// show it must still be running at frame 280 and be over by frame 310.
TEST_F(AdvertisingTest, SomeTimeLaterAnotherIsMadeReady) {
  Start(Place("Map") + "," + Place("TimedAd"), "", R"(, "BaseTimedAdCooldown": 5)");
  int ready = 0;
  Object listener;
  TimedAdService::TimedAdReady.Add(&listener, [&] { ++ready; });
  Frame(600);
  EXPECT_EQ(ready, 0) << "nothing has shown yet";
  EXPECT_TRUE(Show("Map"));
  Frame(280);
  EXPECT_EQ(ready, 0);
  Frame(30);
  EXPECT_EQ(ready, 1);
}

// ---- What parents are asked and told ----

TEST_F(AdvertisingTest, TheWarningComesOnceOrEveryThirdTime) {
  // Asks six times and returns the numbers of the times it was due, "36" for the third and sixth.
  // The saved counter is removed afterwards, so that each configuration starts counting anew.
  const auto due = [] {
    std::string dueTimes;
    for (int time = 1; time <= 6; ++time)
      if (AdvertisementHelper::ShouldShowAdvertisementWarning()) dueTimes += std::to_string(time);
    SaveManager::Instance().Remove("AdvertisementWarningFrequency");
    return dueTimes;
  };
  Start(Place("Map"));
  EXPECT_EQ(due(), "");
  const auto say = [](const std::string& more) {
    Reply(AdvertisementHelper::Configuration(), R"({ "AdvertisementWarningEnabled": true)" + more + "}");
  };
  say(R"(, "AdvertisementWarningShowOnce": true)");
  EXPECT_EQ(due(), "1");
  say(R"(, "AdvertisementWarningFrequency": 3)");
  EXPECT_EQ(due(), "36");
  say(R"(, "AdvertisementWarningFrequency": 0)");
  EXPECT_EQ(due(), "");
}

// As long as no year is saved the player is taken for underage and the switch is withheld,
// although the server permits it. Born in 2000, with the clock set to 2026, the player is no
// longer underage.
TEST_F(AdvertisingTest, WhoGivesNoYearOfBirthIsUnderage) {
  Start(Place("Map"), "", R"(, "CanToggleAdvertisement": true, "ChallengeType": "Age")");
  EXPECT_TRUE(AdvertisementHelper::IsUnderage());
  EXPECT_FALSE(AdvertisementHelper::CanToggleAdvertisement());
  SaveManager::Instance().Save("BIRTHYEAR", 2000);
  EXPECT_FALSE(AdvertisementHelper::IsUnderage());
  EXPECT_TRUE(AdvertisementHelper::CanToggleAdvertisement());
}

// The saved country is US. While the present one is unknown nothing is forgotten; once it is GB,
// the next answer from the server clears the year of birth and what was kept for the place, and
// saves the new country.
TEST_F(AdvertisingTest, AnotherCountryForgets) {
  SaveManager& saves = SaveManager::Instance();
  saves.Save("_LastCountryInitialized", "US");
  saves.Save("BIRTHYEAR", 2000);
  Start(Place("Map"));
  EXPECT_TRUE(Show("Map"));
  EXPECT_EQ(saves.Load("BIRTHYEAR", 0), 2000) << "nobody knows the country";
  // The country has to be set before the reply, because it is on the reply that the two countries
  // are compared.
  DataServerClient::Locale().SetCountryCode("GB");
  Reply(AdvertisementHelper::Configuration(), R"({ "Enabled": true, "FilterActions": {
    "DisabledMixedAudienceAgeGate": { "Countries": ["GB"] } } })");
  EXPECT_FALSE(saves.ContainsKey("BIRTHYEAR"));
  EXPECT_FALSE(saves.ContainsKey("Map"));
  EXPECT_EQ(saves.Load("_LastCountryInitialized", ""), "GB");
  EXPECT_FALSE(AdvertisementHelper::IsAdvertisementMixedAudienceGateEnabledByCountry());
  // GB now stands in the list that enables the gate instead of the one that disables it, so the
  // answer turns around.
  Reply(AdvertisementHelper::Configuration(), R"({ "Enabled": true, "FilterActions": {
    "EnabledMixedAudienceAgeGate": { "Countries": ["US", "GB"] } } })");
  EXPECT_TRUE(AdvertisementHelper::IsAdvertisementMixedAudienceGateEnabledByCountry());
}
}  // namespace
