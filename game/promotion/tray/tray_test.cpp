#include <gmock/gmock.h>

#include <map>

#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/network_run_fixture.h"
#include "game/promotion/tray/cross_promo_drawer.h"
#include "game/promotion/tray/drawer_user_activity.h"
#include "game/telemetry/vantor_telemetry.h"

using testing::ElementsAre;

namespace {
using Apps = std::vector<std::string>;

struct TrayTest : testing::Test, Object, IEventHandler {
  NetworkRun Game;
  std::map<std::string, TelemetryParameters> Events;  // the last of each name
  Handle<VantorNetworkCreativesConfiguration> Creatives =
      DynamicConfiguration::Create<VantorNetworkCreativesConfiguration>();
  Handle<CrossPromoConfiguration> Drawer = DynamicConfiguration::Create<CrossPromoConfiguration>();

  TrayTest() {
    Game.Install("");
    VantorTelemetry::AddEventHandler(Ref<IEventHandler>(this));
    std::string apps;
    for (const char* app : {"A", "B", "C", "D", "E", "F", "AAB"})
      apps += (apps.empty() ? "\"" : ", \"") + std::string(app) + R"(": { "IconURI": [{ "URI": ")" + app +
              R"(_1.png" }] })";
    TakeContent(*Creatives, R"({ "Creatives": {)" + apps + "} }");
  }
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Events[name] = parameters;
  }
};
}  // namespace

TEST_F(TrayTest, GamesLieInTheirOrder) {
  const struct {
    const char *Installed, *Json;
    Apps Shown;
  } drawers[] = {
      {"", R"("AppDetails": ["A", "B", "C"])", {"A", "B", "C"}},
      {"", R"("AppDetails": ["A", "B", "C", "A", "Unknown", 7], "CycleType": "SESSIONCYCLE")", {"B", "C", "A"}},
      {"", R"("AppDetails": ["A", "B", "C"], "CycleType": "Sideways")", {"A", "B", "C"}},
      {"", R"("AppDetails": ["AAB", "A", "B", "C", "D", "E", "F"])", {"A", "B", "C", "D", "AAB", "E", "F"}},
      {"", R"("AppDetails": ["AAB", "A", "B"])", {"A", "B", "AAB"}},
      {"", R"("AppDetails": ["A", "B", "C", "D"], "MaxNbIconToShow": 2)", {"A", "B"}},
      {"A", R"("AppDetails": ["A", "B", "C"], "ShowInstalledApps": true)", {"B", "C", "A"}},
      {"A", R"("AppDetails": ["A", "B", "C"])", {"B", "C"}},
      {"", R"("AppDetails": 5, "MaxNbIconToShow": -3)", {}},
  };
  for (const auto& [installed, json, shown] : drawers) {
    Game.Install(installed);
    const auto drawer = DynamicConfiguration::Create<CrossPromoConfiguration>();
    TakeContent(*drawer, "{" + std::string(json) + "}");
    EXPECT_EQ(drawer->AppDetails(), shown) << json;
  }
}

TEST_F(TrayTest, TheNextRunGoesOnWithTheNextGame) {
  SaveManager::Instance().Save(CrossPromoConfiguration::PositionKey, 5);
  for (const Apps& turn : {Apps{"A", "B", "C"}, Apps{"B", "C", "A"}, Apps{"C", "A", "B"}, Apps{"A", "B", "C"}}) {
    const auto drawer = DynamicConfiguration::Create<CrossPromoConfiguration>();
    TakeContent(*drawer, R"({ "AppDetails": ["A", "B", "C"], "CycleType": "ResumeCycle" })");
    EXPECT_EQ(drawer->AppDetails(), turn);
    drawer->SaveAppCycleSettings();
  }
}

TEST_F(TrayTest, StartsSayWhetherItIsOpen) {
  using enum TrayState;
  const auto stays = std::nullopt;
  const struct {
    const char* Json;
    std::vector<std::optional<TrayState>> States;  // from the first start on
  } places[] = {
      {"", {HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, SHOW, SHOW}},
      {R"("TrayHiddenUntilCount": 0, "TrayClosedUntilCount": 5, "TrayOpenFrequency": 2)",
       {HIDE_WITH_TRAY_BUTTON, HIDE_WITH_TRAY_BUTTON, HIDE_WITH_TRAY_BUTTON, HIDE_WITH_TRAY_BUTTON, SHOW, stays, SHOW}},
      {R"("TrayHiddenUntilCount": 0, "TrayOpenFrequency": 0)", {stays, stays}},
      {R"("TrayHiddenUntilCount": 0, "TrayClosedUntilCount": -2147483648, "TrayOpenFrequency": -1)", {SHOW}},
  };
  for (const auto& [json, states] : places) {
    const auto drawer = DynamicConfiguration::Create<CrossPromoConfiguration>();
    TakeContent(*drawer, R"({ "Locations": { "Page": {)" + std::string(json) + "} } }");
    for (size_t i = 0; i < states.size(); ++i)
      EXPECT_EQ(drawer->LocationAt("Page")->StartState(int32_t(i) + 1), states[i]) << json << " start " << i + 1;
  }
}

TEST_F(TrayTest, NewContentKeepsTheCountsOfThisRun) {
  TakeContent(*Drawer, R"({ "Locations": { "Page": { "MaxCountTrayOpenPerSession": 2 }, "Broken": 5, "Old": {} } })");
  EXPECT_FALSE(Drawer->LocationAt("Broken"));
  Drawer->LocationAt("Page")->CurrentCountTrayStartedOpen = 2;
  TakeContent(*Drawer, R"({ "AdTextPosition": "right", "Locations": { "Page": { "MaxCountTrayOpenPerSession": 2,
                     "TrayHiddenUntilCount": 0, "TrayOrientation": "TOP" } } })");
  EXPECT_EQ(Drawer->LocationAt("Page")->TrayOrientation, eScreenPosition::TOP);
  EXPECT_EQ(Drawer->LocationAt("Page")->StartState(1), std::nullopt) << "it has been open twice";
  EXPECT_TRUE(Drawer->LocationAt("Old"));
  EXPECT_EQ(Drawer->AdTextPosition, eAdTextPosition::LEFT);
}

TEST_F(TrayTest, LongScreensHaveALargerOne) {
  const struct {
    const char* Json;
    Vec2 Screen;
    float Scale;
  } screens[] = {{"", {1920, 1080}, 4 / 3.0f},
                 {"", {1080, 1920}, 4 / 3.0f},
                 {R"("TrayScaler": 0.6)", {1024, 768}, 0.6f},
                 {R"("TrayScaler": 0)", {1920, 1080}, 1},
                 {R"("TrayTargetAspectRatio": 0)", {1920, 1080}, 1},
                 {R"("TrayScaler": 1e30)", {1920, 1080}, 2}};
  for (const auto& [json, screen, scale] : screens) {
    const auto drawer = DynamicConfiguration::Create<CrossPromoConfiguration>();
    TakeContent(*drawer, "{" + std::string(json) + "}");
    EXPECT_NEAR(drawer->TrayScale(screen), scale, 0.001f) << json;
  }
}

TEST_F(TrayTest, StartsAreCountedRoundTheWholeNumbers) {
  EXPECT_EQ(CrossPromoDrawer::IncrementAndSaveCounter("Starts"), 1);
  SaveManager::Instance().Save("Starts", 2147483646);
  EXPECT_EQ(CrossPromoDrawer::IncrementAndSaveCounter("Starts"), 0);
  EXPECT_EQ(SaveManager::Instance().Load("Starts", 7), 0);
}

TEST_F(TrayTest, AVisitIsReportedAndForgotten) {
  using namespace DrawerUserActivity;
  CloseVNLandingPage();
  TelemetryParameters& visit = Events["CloseLandingPage"];
  EXPECT_EQ(visit["drawer_displayed"], "false");
  EXPECT_EQ(visit["list_icons_displayed"], "NoApps");
  EXPECT_EQ(visit["position_game_tapped"] + visit["campaign_name"], "NoTapNoTap");
  EXPECT_EQ(visit["close_reason"] + visit["duration"] + visit["list_apps_owned"], "Play0NoApps");

  Game.Install("B,C");
  AddTelemetry("list_icons_displayed", "A,B");
  AddTelemetry("nb_icons_displayed", "2");
  AddTelemetry("drawer_displayed", "true");
  for (const auto& [app, position] : {std::pair("A", 1), std::pair("B", 2)}) {
    AddTelemetry("app_name", app);
    AddDrawerAppTappedPosition(position);
    IconTapped(app, std::string(app) + "_1.png");
    PromptStore("To" + std::string(app));
    OpenVNPromptDrawer();
  }
  EXPECT_EQ(Events["OpenVNPromptDrawer"]["app_currently_installed"], "true");
  EXPECT_EQ(Events["OpenVNPromptDrawer"]["app_position"], "2");
  CloseVNLandingPage();
  EXPECT_EQ(visit["list_icons_tapped"] + visit["list_icons_tapped_details"], "BB_1.png") << "the last one alone";
  EXPECT_EQ(visit["nb_icons_tapped_owned"] + visit["nb_apps_owned"], "12");
  EXPECT_EQ(visit["position_game_tapped"] + visit["campaign_name"], "1,2ToA,ToB");
  CloseVNLandingPage();
  EXPECT_EQ(visit["nb_icons_tapped"], "0");
}
