/*
 * Starts a small flow and checks which view it comes to rest on. Three scenes are written as JSON,
 * one for each view, and Start defines the flow over them, launches it from SPLASH and returns the
 * current view's key after some frames. What the preloading view finds in the saves decides
 * between MENU and INTRO.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"

namespace {
class TitleTest : public ::testing::Test, public AssetFixture {
 protected:
  TitleTest() {
    for (const auto& [name, view] :
         {std::pair<std::string, std::string>("Splash", R"("PreloadingView": { "StandardLaunchFlowAction": "GO_TO_MENU",
                                                                          "FirstLaunchFlowAction": "GO_TO_INTRO" })"),
          {"Menu", R"("MainMenuView": {})"},
          {"Intro", R"("View": {})"}})
      Add<SceneSource>("scenes/" + name,
                       R"({ "objects": [ { "name": ")" + name + R"(", "components": {)" + view + "} } ] }");
    Use({"scenes/Splash", "scenes/Menu", "scenes/Intro"});
  }
  // Another scene name leaves the MENU view in the flow but lets it point to a scene that was
  // never added.
  std::string Start(const std::string& menuScene = "Menu") {
    FlowDefinitions definitions;
    definitions.Add(R"(<flow><view key="SPLASH" name="Splash"/><view key="INTRO" name="Intro"/>
                       <view key="MENU" name=")" +
                    menuScene + R"("/>
                       <action key="GO_TO_MENU" view="MENU"/><action key="GO_TO_INTRO" view="INTRO"/></flow>)");
    FlowManager& flow = FlowManager::Instance();
    flow.SetDefinitions(std::move(definitions));
    flow.Initialize("", "", "SPLASH");
    flow.Launch();
    // Time for the splash to open, trigger its action and have the next view opened.
    Frame(20);
    return flow.CurrentView()->Key;
  }
  GameRun game;
};
}  // namespace

TEST_F(TitleTest, TheFirstStartLeadsThroughTheIntroductionUntilItWasSeen) {
  EXPECT_EQ(Start(), "MENU") << "without saves nobody knows";
  // Only now is there a save manager; the start above ran without one and so went to the menu.
  SaveManager& saves = SaveManager::Instance();
  saves.Save("IsIntroVideoCompleted", true);
  // A completed introduction is not enough while the saves still say first launch.
  EXPECT_EQ(Start(), "INTRO");
  saves.Save("FirstLaunch", false);
  EXPECT_EQ(Start(), "MENU");
  saves.Save("IsIntroVideoCompleted", false);
  EXPECT_EQ(Start(), "INTRO");
}

TEST_F(TitleTest, AMissingFirstScreenIsToldOnce) {
  int errors = 0;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { errors += line.Kind == LogKind::Error; });
  // The menu cannot be opened, so the flow returns to the splash. That sees itself as the view it
  // came from and triggers nothing; otherwise it would fail again and log a second error.
  EXPECT_EQ(Start("Lost"), "SPLASH");
  EXPECT_EQ(errors, 1);
}
