/*
 * Drives buttons, toggles and their effects with simulated touches on a canvas and compares what
 * they report. The fixture sets up the touch system and writes P for a press and R for a release
 * into one text, so a single comparison covers both number and order. The tests go from plain
 * strokes to buttons that move, hide or are hidden during a touch, and end with telemetry and with
 * configurations loaded while a button is live. A Frame comes before the first touch, after the
 * layout is built.
 */
#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "canvas/scroll_view.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/buttons/flow_button_effect.h"
#include "game/ui/buttons/scale_button_effect.h"
#include "game/ui/buttons/telemetry_button_effect.h"
#include "game/ui/buttons/vantor_ui_configuration.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/input/vui_event_system.h"
#include "game/ui/toggles/vui_toggle.h"
#include "render/camera.h"

namespace {
struct ButtonTest : testing::Test, CanvasFixture {
  ButtonTest() {
    StartHook::Run(StartHook::BeforeFirstScene);
    SceneObject& system = SceneObject::Create("Touches");
    system.AddComponent<PointerModule>();
    system.AddComponent<VUIEventSystem>();
  }
  // Gives the button an image to be touched on and lets it write into Told. T can be a toggle as
  // well, since it has the same two events.
  template <class T>
  T& AddButton(SceneObject& parent, Rect place) {
    T& button = Add<Image>("Button", parent, place).OwnObject().template AddComponent<T>();
    button.Pressed.Add(&button, [this] { Told += 'P'; });
    button.Released.Add(&button, [this] { Told += 'R'; });
    return button;
  }
  // The finger goes down at the first place and lifts at the last.
  void Stroke(const std::vector<Vec2>& way, DeviceEvent::Kind end = DeviceEvent::TouchEnded) {
    // A way of a single place sends no move: the finger goes down and lifts there.
    Touch(DeviceEvent::TouchBegan, way.front());
    for (size_t i = 1; i < way.size(); ++i) Touch(DeviceEvent::TouchMoved, way[i]);
    Touch(end, way.back());
  }
  std::string Told;
};
}  // namespace

// The buttons lie in rows 100 pixels high: one in a scroll view at y 0 to 100, a free one at 100
// to 200, a toggle at 200 to 300 and a switched-off button to the right of the toggle.
TEST_F(ButtonTest, EachPressReleasesOnceUnlessTheFingerMeantSomethingElse) {
  SceneObject& view = Add<Image>("View", Root(), {0, 0, 400, 100}).OwnObject();
  // The content is 1000 wide in a view of 400, so a sideways stroke can scroll it.
  view.AddComponent<ScrollView>().Content = Add("Content", view, {0, 0, 1000, 100});
  AddButton<VUIButton>(view.Child(0), {0, 0, 100, 100});
  AddButton<VUIButton>(Root(), {0, 100, 100, 100});
  AddButton<VUIToggle>(Root(), {0, 200, 100, 100});
  AddButton<VUIButton>(Root(), {200, 200, 100, 100}).SetInteractable(false);
  Frame();
  // The place of lifting decides, not the way there: leaving at x 150 loses the release, coming
  // back to 50 regains it. A stroke that begins outside gives nothing, even if it ends on the
  // button, and a cancelled touch gives a press without a release.
  const struct {
    const char* What;
    std::vector<Vec2> Way;
    const char* Button;
    const char* Toggle;  // the same, 100 pixels above
    DeviceEvent::Kind End = DeviceEvent::TouchEnded;
  } cases[] = {
      {"a tap", {{50, 150}}, "PR", "PR"},
      {"a tap of an unsteady finger", {{50, 150}, {56, 152}}, "PR", "PR"},
      {"a long way inside", {{20, 150}, {80, 150}}, "PR", "PR"},
      {"off", {{50, 150}, {150, 150}}, "P", "P"},
      {"off and back", {{50, 150}, {150, 150}, {50, 150}}, "PR", "PR"},
      {"from outside", {{150, 150}, {50, 150}}, "", ""},
      {"taken away by the system", {{50, 150}}, "P", "P", DeviceEvent::TouchCanceled},
  };
  for (const auto& [what, way, button, toggle, end] : cases) {
    Told.clear();
    Stroke(way, end);
    EXPECT_EQ(Told, button) << what;
    Told.clear();
    std::vector<Vec2> above = way;
    // Moves the stroke from the free button up to the toggle: y 150 becomes 250.
    for (Vec2& at : above) at.y += 100;
    Stroke(above, end);
    EXPECT_EQ(Told, toggle) << what;
  }
  Told.clear();
  // The finger ends where it began, on the button, yet the release has to stay out because the
  // stroke scrolled the view. The free button above allows 60 pixels of movement, as nothing there
  // scrolls.
  Stroke({{50, 50}, {30, 50}, {50, 50}});
  EXPECT_EQ(Told, "P") << "scrolled, and back";
  Told.clear();
  Tap({250, 250});
  EXPECT_EQ(Told, "") << "switched off";
}

// As the rooms of the map do while the house still comes down.
TEST_F(ButtonTest, OneThatMovesOnUnderAFingerAtRestIsTapped) {
  Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
  eye.IsOrthographic = true;
  Top->SetMode(CanvasMode::ScreenSpaceCamera);
  Top->SetWorldCamera(eye);
  VUIButton& room = AddButton<VUIButton>(Root(), {0, 0, 100, 100});
  CanvasRect& place = CanvasRect::Of(room.OwnObject());
  const Vec2 start = place.AnchoredPosition();
  // Puts the button back, presses it at x 50 and moves it 150 to the right before the finger
  // lifts. It then covers x 150 to 250, so neither place of lifting is on it any more.
  const auto tap = [&](Vec2 liftedAt) {
    Told.clear();
    place.SetAnchoredPosition(start);
    Frame();
    Touch(DeviceEvent::TouchBegan, {50, 50});
    place.SetAnchoredPosition(start + Vec2(150, 0));
    Touch(DeviceEvent::TouchEnded, liftedAt);
    return Told;
  };
  // Three pixels from the press still count as a finger at rest, so the release comes although the
  // button has moved away. In the next line the finger itself has gone 200 pixels, and the release
  // is lost.
  EXPECT_EQ(tap({53, 50}), "PR");
  EXPECT_EQ(tap({50, 250}), "P") << "the finger has slipped off";
}

// The tap gives P and R, and the release hides the button. The click sent after it is shown again
// adds only an R, as no finger went down; hiding must not leave a state behind that swallows it.
TEST_F(ButtonTest, OneThatHidesItselfHearsTheNextClick) {
  VUIButton& button = AddButton<VUIButton>(Root(), {0, 0, 100, 100});
  button.Released.Add(&button, [&] { button.OwnObject().SetActive(false); });
  Frame();
  Tap({50, 50});
  button.OwnObject().SetActive(true);
  button.OnPointerClick(std::make_shared<PointerEvent>());  // as the back key does
  EXPECT_EQ(Told, "PRR");
}

TEST_F(ButtonTest, OneThatIsHiddenWhileHeldComesBackInItsFullSize) {
  SceneObject& button = AddButton<VUIButton>(Root(), {0, 0, 100, 100}).OwnObject();
  // UseScaleByFactor stays off, so 0.9 is used as it stands.
  SetField(button.AddComponent<ScaleButtonEffect>(), "DownScale", Vec3(0.9f));
  Frame();
  Touch(DeviceEvent::TouchBegan, {50, 50});
  EXPECT_EQ(button.LocalScale(), Vec3(0.9f));
  // The finger lifts only after this, when the button can no longer hear it. The full size
  // therefore has to come from the effect being disabled, not from a release.
  button.SetActive(false);
  Touch(DeviceEvent::TouchEnded, {50, 50});
  button.SetActive(true);
  EXPECT_EQ(button.LocalScale(), Vec3(1));
}

TEST_F(ButtonTest, TelemetryTellsWhatAToggleIsAboutToBe) {
  struct Listener : Object, IEventHandler {
    void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
      Heard += name + "=" + parameters.at("Toggled") + " ";
    }
    std::string Heard;
  } listener;
  VantorTelemetry::AddEventHandler(listener);
  auto& effect = AddButton<VUIToggle>(Root(), {0, 0, 100, 100}).OwnObject().AddComponent<TelemetryButtonEffect>();
  // Starting from off, the first press announces "True" and the second "False". Only
  // LogPressedEvent is switched on, so each tap leaves one entry.
  effect.GetComponent<VUIToggle>()->SetOn(false);
  SetField(effect, "EventName", std::string("Music"));
  SetField(effect, "LogPressedEvent", true);
  Frame();
  Tap({50, 50});
  Tap({50, 50});
  EXPECT_EQ(listener.Heard, "Paid.Music_Tapped=True Paid.Music_Tapped=False ");
}

TEST_F(ButtonTest, AConfigurationLeadsLiveButtonsWhereTheFlowKnowsTheWay) {
  FlowDefinitions definitions;
  // B needs no view and C leads to one that is defined, while TO_A_LOST_VIEW names a view that the
  // flow does not have.
  definitions.Add(R"(<flow><action key="B"/><action key="C" view="SHOP"/><view key="SHOP" name="Shop"/>
                     <action key="TO_A_LOST_VIEW" view="LOST"/></flow>)");
  FlowManager::Instance().SetDefinitions(std::move(definitions));
  FlowButtonEffect& shop = AddButton<VUIButton>(Root(), {0, 0, 100, 100}).OwnObject().AddComponent<FlowButtonEffect>();
  shop.ConfigID = "Shop";
  shop.SetAction("GO_TO_SHOP");
  // The replies are loaded one after another into the same button, so the order of the rows
  // matters: the empty action and the reply without button effects are expected to keep the B of
  // the first row. That row also shows that "shop" and "Shop" are different keys.
  const struct {
    const char* Reply;
    const char* Action;
  } cases[] = {
      {R"({"ButtonEffects": {"shop": {"FlowAction": "A"}, "Shop": {"FlowAction": "B"}}})", "B"},
      {R"({"ButtonEffects": {"Shop": {"FlowAction": ""}}})", "B"},
      {R"({"Other": 1})", "B"},
      {R"({"ButtonEffects": {"Shop": {"FlowAction": "GO_TO_NOWHERE"}}})", "GO_TO_SHOP"},
      {R"({"ButtonEffects": {"Shop": {"FlowAction": "TO_A_LOST_VIEW"}}})", "GO_TO_SHOP"},
      {R"({"ButtonEffects": {"Shop": {"FlowAction": "C", "UseAgeGate": true}}})", "C"},
      {R"({"ButtonEffects": 7})", "C"},
  };
  for (const auto& [reply, action] : cases) {
    const Handle<JsonFile> json = MakeAsset<JsonFile>();
    json->ParseFromString(reply);
    VUIInitializer::Configuration()->Reload(json);
    EXPECT_EQ(shop.Action(), action) << reply;
  }
  // The last reply has a number where the effects belong. It leaves no settings for the button,
  // which still keeps its C.
  EXPECT_FALSE(VUIInitializer::Configuration()->Find("Shop"));
}
