/*
 * Checks which games the hub lists and in what order, how campaigns take turns, and what links and
 * telemetry say. The fixture listens to telemetry, so a test drives the hub's functions and then
 * reads what was collected in Events. Installed games are set through Game.Install, and opened
 * links are read back from the recording host. What reports are made of is kept in static state,
 * so the order of calls within a test decides what a report holds.
 */
#include <gmock/gmock.h>

#include "device/recording_host.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/apps/app_page.h"
#include "game/promotion/apps/exit_gate.h"
#include "game/promotion/hub/hub_configurations.h"
#include "game/promotion/hub/hub_templates.h"
#include "game/promotion/hub/user_activity.h"
#include "game/promotion/network/network_run_fixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using Apps = AppLists::Apps;

struct HubTest : testing::Test, Object, IEventHandler {
  NetworkRun Game;
  std::vector<std::pair<std::string, TelemetryParameters>> Events;

  // Runs after Game and Events are constructed, so an event logged from here on has a list to go
  // into.
  HubTest() { VantorTelemetry::AddEventHandler(Ref<IEventHandler>(this)); }
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Events.emplace_back(name, parameters);
  }
};
}  // namespace

// The first rule turns on the treatment of installed games, the second moves them to the end
// instead of dropping them, the third limits the count. With Y installed, X, Y, Z becomes X, Z, Y
// or X, Z. KM stays although KMN is installed, for here whole names are compared. AAB goes to the
// fifth place, or to the end of a shorter list. A limit of 2 keeps two games, and -1 keeps none.
TEST_F(HubTest, GamesThatTheDeviceHasStandLastOrNowhere) {
  Game.Install("Y,KMN");
  const struct {
    Apps Listed;
    AppLists::Rules Rules;
    Apps Shown;
  } hubs[] = {
      {{"X", "Y", "Z"}, {true, true}, {"X", "Z", "Y"}},
      {{"X", "Y", "Z"}, {true, false}, {"X", "Z"}},
      {{"X", "Y", "Z"}, {false, true}, {"X", "Y", "Z"}},
      {{"KM", "X"}, {true, false}, {"KM", "X"}},
      {{"X", "AAB", "C", "Z", "W", "V"}, {}, {"X", "C", "Z", "W", "AAB", "V"}},
      {{"AAB", "X"}, {}, {"X", "AAB"}},
      {{"A", "B", "C", "D", "E"}, {true, false, 2}, {"A", "B"}},
      {{"A", "B"}, {true, false, -1}, {}},
  };
  for (const auto& [listed, rules, shown] : hubs) EXPECT_EQ(AppLists::ForHub(listed, rules), shown) << listed[0];

  Game.Install("A,B,KMN");
  const Apps six = {"A_1", "B_1", "C_1", "D_1", "E_1", "F_1"};
  // A_1 and B_1 count as installed through A and B. Four games are left and five are wanted, so
  // the installed ones return at the end. When four are enough they stay away, and a last argument
  // of 2 cuts the list to two, where 0 sets no limit.
  EXPECT_THAT(AppLists::ForButton(six, true, 5, 0), ElementsAre("C_1", "D_1", "E_1", "F_1", "A_1", "B_1"));
  EXPECT_THAT(AppLists::ForButton(six, true, 4, 0), ElementsAre("C_1", "D_1", "E_1", "F_1"));
  EXPECT_THAT(AppLists::ForButton(six, true, 4, 2), ElementsAre("C_1", "D_1"));
  EXPECT_THAT(AppLists::ForButton({"KM", "C"}, true, 1, 0), ElementsAre("C")) << "it is a part of another name";
}

// Each round loads the configuration anew, as a new run would, while saved positions last from
// round to round. "Broken" is no object and is dropped, which leaves four campaigns; "Empty"
// counts in spite of its bad Locations.
TEST_F(HubTest, CampaignsTakeTurnsAndSurviveMistakes) {
  constexpr const char* Json = R"({ "Campaigns": {
      "Broken": 5,
      "Resume": { "Apps": ["A", "B", "C"], "Locations": ["Map"] },
      "Session": { "Apps": ["A", "B", "C"], "Locations": ["Room", "HubButton"], "CycleType": "sessioncycle" },
      "Still": { "Apps": ["A", "B", "C"], "Locations": ["Film"], "CycleType": "Sideways" },
      "Empty": { "Locations": 7 } } })";
  for (const char* turn : {"A", "B", "C", "A"}) {
    auto configuration = WithContent<VantorNetworkHubCampaignConfiguration>(Json);
    ASSERT_EQ(configuration->Campaigns().size(), 4u);
    const auto app = [&](const char* place) { return configuration->CampaignAt(place)->GetApp(); };
    EXPECT_EQ(app("Map"), turn) << "goes on where it was";
    EXPECT_EQ(app("Room"), "A") << "begins anew with each run";
    // Moves all three on by one. "Resume" shows it in the next round, "Session" at once but not
    // after a reload, and "Still", whose cycle type is unknown, stays at A.
    configuration->CampaignAt("Map")->SaveAppCyclePosition();
    configuration->CampaignAt("Room")->SaveAppCyclePosition();
    configuration->CampaignAt("Film")->SaveAppCyclePosition();
    // The campaign that lists HubButton answers for this place too. It is the one that Room has
    // just moved on, hence B.
    EXPECT_EQ(app("InGameHubButton"), "B");
    EXPECT_EQ(app("Film"), "A");
    EXPECT_FALSE(configuration->CampaignAt("Elsewhere"));
  }
  // Position 5 lies outside the three games. It is not wrapped, which would give 5 % 3 = 2 and so
  // C; the campaign starts again at A.
  SaveManager::Instance().Save("Resume_VANTOR_NETWORK_CAMPAIGN_INDEX", 5);
  EXPECT_EQ(WithContent<VantorNetworkHubCampaignConfiguration>(Json)->CampaignAt("Map")->GetApp(), "A");
}

// 2560 by 1600 is 1.6, which is nearer to 16:9 (1.78) than to 4:3 (1.33) and still counts as 4:3.
// The shapes are therefore ranges with limits of their own, not the nearest ratio.
TEST_F(HubTest, EachScreenHasAShapeOfItsOwn) {
  const struct {
    Vec2 Screen;
    PlayerAspect Aspect;
  } screens[] = {{{1080, 2400}, PlayerAspect::_1x2},  {{1080, 1920}, PlayerAspect::_9x16},
                 {{1536, 2048}, PlayerAspect::_3x4},  {{2560, 1600}, PlayerAspect::_4x3},
                 {{1920, 1080}, PlayerAspect::_16x9}, {{2400, 1080}, PlayerAspect::_2x1}};
  for (const auto& [screen, aspect] : screens) EXPECT_EQ(AspectOf(screen), aspect) << screen.x << " x " << screen.y;
}

TEST_F(HubTest, LinksSayWhereTheyWereTapped) {
  AppPage page{.StoreKey = "org.example.puddles", .Medium = "Ico", .Place = "But_HubButton", .Source = "Hub"};
  const std::string name = page.CampaignName();
  EXPECT_THAT(name, testing::MatchesRegex("VN_[A-Z]*_T[A-Z0-9]+_P00_Ico_But_HubButton"));
  page.Open();
  EXPECT_THAT(RecordingHost::Current().Calls.back(),
              HasSubstr("?id=org.example.puddles&utm_campaign=" + name + "&utm_medium=Ico&utm_source=Hub"));
  // An address of its own wins over the StoreKey, which is still set, and is opened as it stands,
  // with nothing appended.
  page.Url = "https://example.org/band";
  EXPECT_THAT(page.CampaignName(), testing::StartsWith("EX_"));
  page.Open();
  EXPECT_EQ(RecordingHost::Current().Calls.back(), "Links.Open https://example.org/band");
}

TEST_F(HubTest, ReportsTellWhatWasShownAndTappedAndThenForgetIt) {
  Game.Install("ABC,VIX");
  // Looks into the newest event, so it has to be read before the next report is logged. A key that
  // the report lacks throws and fails the test.
  const auto last = [this](const char* key) { return Events.back().second.at(key); };
  for (const char* app : {"ABC", "DEF", "GHI"}) UserActivity::CreativesDisplayed(app, "Banner_Feature_v2.png");
  UserActivity::OpenHub();
  EXPECT_EQ(last("nb_icons_displayed"), "3");
  EXPECT_EQ(last("hub_type"), "Unknown");
  UserActivity::CreativesTapped("DEF", "icon.png");
  UserActivity::CreativesTapped("ABC", "icon.png");
  UserActivity::AddHubButtonAppTappedPosition(2);
  UserActivity::AddHubButtonAppTappedPosition(1);
  UserActivity::TapCTAVNHub();
  // DEF was tapped first, but the later tap is the one reported. ABC is also installed, so one
  // owned game counts as tapped.
  EXPECT_EQ(last("list_download_tapped"), "ABC");
  EXPECT_EQ(last("nb_icons_tapped_owned"), "1");
  UserActivity::CloseHub();
  EXPECT_EQ(Events.back().first, "CloseHub");
  EXPECT_EQ(last("list_games_displayed"), "ABC,DEF,GHI");
  // Positions are all kept, in the order of the taps and not sorted.
  EXPECT_EQ(last("position_game_tapped"), "2,1");
  EXPECT_EQ(last("close_reason"), "Play");

  UserActivity::OpenInterstitial();
  UserActivity::CreativesDisplayed("ABC", "Banner_Feature_v2.png");
  UserActivity::CreativesDisplayed("DEF", "icon.png");
  UserActivity::SetCDNAnalytics();
  UserActivity::CloseInterstitial();
  // CloseHub has emptied the lists, so nothing of the first half shows here. "icon.png" has two
  // parts, too few to be split into name and format, and is left out.
  EXPECT_EQ(last("list_creatives_displayed"), "Banner_Feature");
  EXPECT_EQ(last("creative_format"), "v2.png");
  EXPECT_EQ(last("list_download_tapped"), "NoTap");
  EXPECT_EQ(last("position_number_session"), "1");
  // No download was noted in this test, so SetCDNAnalytics copies the starting values.
  EXPECT_EQ(last("serving_info"), "Local");
}

TEST_F(HubTest, AQuestionThatCannotBeAskedIsCancelled) {
  ExitGate gate;
  std::vector<AgeGateChallengeResult> ends;
  gate.Closed.Add(this, [&](AgeGateChallengeResult result) { ends.push_back(result); });
  gate.Show({.EntryPoint = "Drawer", .AppName = "PUD"});
  // Ignored, since a gate is open already: there is one result and one pair of events, and they
  // name PUD.
  gate.Show({.AppName = "BEE"});
  EXPECT_TRUE(gate.IsOpen());
  Game.Frames(120);
  EXPECT_THAT(ends, ElementsAre(AgeGateChallengeResult::Cancelled));
  // Stops the test here if the count is wrong, because the next lines index into Events.
  ASSERT_EQ(Events.size(), 2u);
  EXPECT_EQ(Events[0].second.at("app_name"), "PUD");
  EXPECT_EQ(Events[1].first, "CloseExitGate");
  EXPECT_EQ(Events[1].second.at("close_reason"), "CANCELLED");
}
