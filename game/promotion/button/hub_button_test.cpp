/*
 * Plays the button through in frames of a tenth of a second, with pictures written to disk and
 * settings given as JSON. The fixture notes status changes with the time since the last Show, so
 * the tests can check when icons change as well as which one is on. They usually take content,
 * fetch icons, make the button, show it and play for some seconds; the last test reads the
 * settings alone.
 */
#include <gmock/gmock.h>

#include "data/files.h"
#include "data/picture.h"
#include "game/core/authored_object_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/button/vantor_network_hub_button.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/promotion/network/network_run_fixture.h"
#include "game/touch/widgets/ui_button.h"
#include "game/touch/widgets/ui_panel.h"
#include "game/ui/elements/ui_service.h"
#include "render/renderer.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using VantorNetworkHubButtonConfig::LocationEntry;

namespace {
struct HubButtonTest : testing::Test, Object {
  NetworkRun Game;
  Handle<VantorNetworkCreativesConfiguration> Creatives =
      DynamicConfiguration::Create<VantorNetworkCreativesConfiguration>();
  Ref<VantorNetworkHubButton> Button;
  std::vector<std::pair<float, HubButtonStatus>> Heard;  // seconds since it was shown
  float Seconds = 0;

  HubButtonTest() {
    VantorNetworkService::Configuration()->BaseUri = "http://pictures/{0}";
    CoreServices::Own<ICrossPromotionService>(std::make_unique<CrossPromotionService>());
    // Leads from the names in "Apps" to picture files. That alone shows nothing: an icon is chosen
    // only once its file has been fetched.
    TakeContent(*Creatives, R"({ "Creatives": {
        "A_1": { "IconURI": [{ "URI": "a.png" }] },
        "B_1": { "IconURI": [{ "URI": "b.png" }] },
        "C_1": { "IconURI": [{ "URI": "c.png" }] } } })");
  }
  static VantorNetworkHubButtonConfiguration& Settings() {
    return *VantorNetworkHubButtonManager::Instance().Configuration();
  }
  static void Fetch(const std::string& name) {
    // 2 x 2 x 4 makes the 16 bytes. The file is written before Download asks for it.
    Files::Write(Files::Path(Folder::Persistent) + "/images/" + name,
                 EncodePicture({2, 2, 4, Bytes(16, 200)}, PictureFormat::Png));
    CoreServices::Get<ICrossPromotionService>()->MediaProvider().Download("http://pictures/" + name);
  }

  void Make() {
    // The panel starts hidden, and the knob below it is button, place, renderer and effect in one.
    SceneObject& object = PutObject("Button", R"({
        "components": { "VantorNetworkHubButton": { "Panel": "Panel", "Button": "Panel/Knob", "Place": "Panel/Knob", "Renderer": "Panel/Knob", "Effect": "Panel/Knob" } },
        "children": { "Panel": {
          "components": { "UIPanel": { "HiddenPositionDiff": [180, 0, 0], "ShouldHideOnStart": true }, "CrossPromoUIAdapter": {} },
          "children": { "Knob": { "components": { "BoxCollider": {}, "UIButton": {}, "RepositionToResizeCam": {}, "SpriteRenderer": {}, "VantorNetworkHubButtonUISparkle": { "Renderer": "." } } } } } } })");
    Button = object.GetComponent<VantorNetworkHubButton>();
    // The effect takes the renderer's first material, and no ImageRenderer is set here to fall
    // back on.
    object.GetBelow<SpriteRenderer>()->SetMaterials({MakeAsset<Material>()});
    Button->StatusChanged.Add(this, [this](HubButtonStatus status) { Heard.emplace_back(Seconds, status); });
  }
  void Show(const LocationEntry& entry = {}) {
    // Put back before ShowButton, which can already report a status.
    Seconds = 0;
    Heard.clear();
    Button->ShowButton(entry);
  }
  void Play(float seconds) {
    // Seconds moves on after the frame, so a status heard during a frame bears the time at which
    // that frame began.
    for (const float end = Seconds + seconds; Seconds < end; Seconds += 0.1f) Game.Frames(1, 0.1f);
  }
  std::vector<int> SwitchTimes() const {  // in whole seconds
    std::vector<int> times;
    for (const auto& [seconds, status] : Heard)
      if (status == HubButtonStatus::SwitchIcon) times.push_back(int(seconds));
    return times;
  }
  bool IsTouchable() const { return Button->GetBelow<UIButton>()->IsActive(); }
};
}  // namespace

TEST_F(HubButtonTest, IconsChangeAfterTheirTime) {
  TakeContent(Settings(), R"({ "Apps": ["A_1", "B_1", "C_1"], "ReprioritizeInstalledApps": false })");
  for (const char* icon : {"a.png", "b.png", "c.png"}) Fetch(icon);
  Make();
  Show();
  EXPECT_FALSE(IsTouchable());
  Play(3);
  EXPECT_TRUE(IsTouchable());
  EXPECT_EQ(Button->GetCurrentImage(), "A_1");
  Play(15);
  // Each round takes 5 seconds, half a second of flash and a few frames. Cut to whole seconds,
  // that gives 5, 11 and 17 within the 18 seconds played.
  EXPECT_THAT(SwitchTimes(), ElementsAre(5, 11, 17)) << "five seconds, and the time of a flash";
  EXPECT_EQ(Button->GetCurrentImage(), "A_1") << "the fourth is the first again";

  Button->Hide();
  EXPECT_FALSE(IsTouchable());
  Play(1);
  EXPECT_FALSE(Button->OwnObject().IsActive());
  Show();
  Play(20);
  // 10 seconds of delay, 5 of the icon's own time and the flash end between 15 and 16; the change
  // after that would come later than the 20 seconds played.
  EXPECT_THAT(SwitchTimes(), ElementsAre(15)) << "one that comes back waits longer";

  Button->Hide();
  Play(1);
  // With a time below 1, ShowIcons ends right after the slide in.
  Show({.AppCycleTimeInSecs = 0});
  Play(20);
  EXPECT_THAT(SwitchTimes(), ElementsAre()) << "the first one stays";
  EXPECT_EQ(Button->GetCurrentImage(), "A_1");
}

TEST_F(HubButtonTest, GoesAlongWithTheWholeScreenButOnlyComesBackWhereItIsWanted) {
  TakeContent(Settings(), R"({ "Apps": ["A_1"] })");
  Fetch("a.png");
  Make();
  Show();
  Play(2);
  UIService screen;
  screen.Add(Ref<IUIElement>(Button->GetBelow<IUIElement>()));
  const Ref<UIPanel> panel = Button->GetBelow<UIPanel>();
  screen.HideAll();
  EXPECT_TRUE(panel->IsHidden());
  screen.ShowAll();
  EXPECT_FALSE(panel->IsHidden());
  Button->Hide();
  // The same call as above, but after the button's own Hide it must not bring the panel back.
  screen.ShowAll();
  EXPECT_TRUE(panel->IsHidden());
}

TEST_F(HubButtonTest, OnlyIconsThatAreThereAreShown) {
  Make();
  Show();
  Play(1);
  EXPECT_EQ(Button->CurrentStatus(), HubButtonStatus::NoAppIconsFound) << "no list of games at all";

  TakeContent(Settings(), R"({ "Apps": ["A_1", "B_1", "C_1"] })");
  Show();
  Play(1);
  // Being listed is not enough, as no icon has been fetched yet.
  EXPECT_EQ(Button->CurrentStatus(), HubButtonStatus::NoAppIconsFound);

  Fetch("c.png");
  Show();
  // With three games in the list the button goes on looking for another one, and each search comes
  // round to C_1 again.
  Play(30);
  EXPECT_EQ(Button->GetCurrentImage(), "C_1");
  EXPECT_TRUE(IsTouchable());
}

TEST_F(HubButtonTest, TheListGoesOnAsItsCycleSays) {
  for (const char* icon : {"a.png", "b.png", "c.png"}) Fetch(icon);
  Make();
  const struct {
    const char* Cycle;
    int Saved;
    const char* First;
  } cycles[] = {
      {"NoCycle", 1, "A_1"}, {"ResumeCycle", 1, "B_1"}, {"SessionCycle", 2, "B_1"}, {"ResumeCycle", 7, "A_1"}};
  // The rows share one button, and their order matters: SessionCycle expects B_1 because the row
  // before it left the shared index at 1, not because of the saved 2. The saved 7 lies beyond the
  // three games, so the list starts over.
  for (const auto& [cycle, saved, first] : cycles) {
    TakeContent(Settings(), R"({ "Apps": ["A_1", "B_1", "C_1"], "CycleType": ")" + std::string(cycle) + "\" }");
    SaveManager::Instance().Save("VantorNetworkHubButtonAppPosition", saved);
    Show();
    Play(1);
    EXPECT_EQ(Button->GetCurrentImage(), first) << cycle << saved;
  }
}

TEST_F(HubButtonTest, ItsSettingsAreReadWithTheirDefaults) {
  TakeContent(Settings(),
              R"({ "Apps": ["A_1", "B_1"], "Mask": "mask.png", "SimpleAnimations": ["X", "Y", "Z"], "Locations": {
      "MainMenu": { "EnabledForPaidUser": true, "ButtonOffsetPercentage": "10,-5" }, "InGame": 5 } })");
  // Its value is the number 5 and no table, so it is treated like a place that is not there.
  EXPECT_FALSE(Settings().EntryAt("InGame"));
  EXPECT_FALSE(Settings().EntryAt("Elsewhere"));
  const auto entry = Settings().EntryAt("MainMenu");
  ASSERT_TRUE(entry);
  EXPECT_TRUE(entry->EnabledForPaidUser);
  EXPECT_EQ(entry->AppCycleTimeInSecs, 5);
  EXPECT_EQ(entry->CycleStartDelayInSecs, 10);
  EXPECT_EQ(entry->Offset(), Vec2(0.1f, -0.05f));
  EXPECT_EQ(LocationEntry{.ButtonOffsetPercentage = "left"}.Offset(), Vec2(0));
  // No "Outline" is given, and it adds no address.
  EXPECT_THAT(Settings().TextureUris(),
              ElementsAre("http://pictures/a.png", "http://pictures/b.png", "http://pictures/mask.png"));

  // Three draws use up the pool of three, so a pass gets each name once, whichever types ask for
  // it.
  for (int pass = 0; pass < 3; ++pass) {
    std::vector<std::string> drawn;
    for (const char* type : {"Complex", "Simple", "0"}) drawn.push_back(Settings().DrawAnimation(type));
    EXPECT_THAT(drawn, UnorderedElementsAre("X", "Y", "Z"));
  }
  EXPECT_EQ(Settings().DrawAnimation("2"), "");
}
