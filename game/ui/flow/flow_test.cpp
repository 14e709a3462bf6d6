#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/core/game_run.h"
#include "game/core/time/delay_call.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/flow_rules.h"
#include "object/log.h"
#include "object/random.h"

using ::testing::ElementsAre;

namespace {
std::string s_trace;

// Writes down what it is told, and reports as its name says.
class TracedView : public View {
 public:
  void OnViewLoaded(const FlowParameters& parameters) override {
    Note("load", parameters);
    View::OnViewLoaded(parameters);
  }
  void OpenView(const FlowParameters& parameters) override {
    Note("open", parameters);
    if (Key == "BROKEN") throw FormatError("broken");
    View::OpenView(parameters);
  }
  void CloseView(const FlowParameters& parameters) override {
    Note("close", parameters);
    View::CloseView(parameters);
  }
  void GainFocus(const FlowParameters& parameters) override {
    Note("gain", parameters);
    View::GainFocus(parameters);
  }
  void LoseFocus(const FlowParameters& parameters) override {
    Note("lose", parameters);
    View::LoseFocus(parameters);
  }
  void HandleAction(const std::string& key, const FlowParameters& parameters) override { Note("handle", parameters); }
  void StartClosingSequence() override {
    if (Key != "SLOW") View::StartClosingSequence();
  }

 private:
  void Note(const char* what, const FlowParameters& parameters) {
    s_trace += std::string(what) + " " + Key + ",";
    LastParameters = parameters;
  }

 public:
  FlowParameters LastParameters;
};

// Reports at once, late, twice, or not at all because it throws or dies.
class MoodyView : public View {
 public:
  void StartOpeningSequence() override {
    Do([this] { OnViewOpened(); });
  }
  void StartFocusGainingSequence() override {
    Do([this] { OnFocusGain(); });
  }
  void StartFocusLosingSequence() override {
    Do([this] { OnFocusLost(); });
  }
  void StartClosingSequence() override {
    if (Random::Range(0, 6) == 0) return DestroyLater(Ref<Object>(this));
    Do([this] { OnViewClosed(); });
  }

 private:
  void Do(const std::function<void()>& report) {
    const int mood = Random::Range(0, 6);
    if (mood == 0) throw FormatError("a bad mood");
    if (mood < 3) return DelayCall::ByOneFrame(this, report);
    report();
    if (mood == 3) report();  // nobody asked for it
  }
};

constexpr const char* Definitions = R"(<flow>
  <action key="GO_A" view="A"/> <action key="GO_B" view="B"/> <action key="LOST" view="LOST"/>
  <action key="SLOW" view="SLOW"/> <action key="BROKEN" view="BROKEN" popup="true"/>
  <action key="POP" view="POP" popup="true" queue="true"> <parameter key="SIZE">small</parameter>
    <parameter key="ACTION">never</parameter> </action>
  <action key="TOP" view="TOP" popup="true"/> <action key="ALONE" view="TOP" popup="true" unstackAllPopup="true"/>
  <action key="LOST_POP" view="LOST" popup="true"/> <action key="CLOSE"/> <action key="AGAIN" view="A" reload=" TRUE "/>
  <view key="A" name="SceneA"/> <view key="B" name="SceneB"/> <view key="POP" name="ScenePop"/>
  <view key="TOP" name="SceneTop"/> <view key="LOST" name="SceneLost"/> <view key="SLOW" name="SceneSlow"/>
  <view key="BROKEN" name="SceneBroken"/>
</flow>)";

class FlowTest : public ::testing::Test, public AssetFixture {
 protected:
  FlowTest() {
    std::vector<std::string> scenes;
    for (const std::string name : {"SceneA", "SceneB", "ScenePop", "SceneTop", "SceneSlow", "SceneBroken"}) {
      Add<SceneSource>("scenes/" + name,
                       R"({ "objects": [ { "name": ")" + name + R"(", "components": { "TracedView": {} } } ] })");
      scenes.push_back("scenes/" + name);
    }
    Use(scenes);
    s_trace.clear();
    FlowDefinitions definitions;
    definitions.Add(Definitions);
    Flow().SetDefinitions(std::move(definitions));
    Flow().Initialize("", "", "A");
    Flow().Launch();
    Settle();
  }
  static FlowManager& Flow() { return FlowManager::Instance(); }
  static void Settle() { Frame(8); }
  // What happened, and which views stand now at which depth.
  std::string After(const std::string& action) {
    s_trace.clear();
    Flow().TriggerAction(action);
    Settle();
    EXPECT_FALSE(Flow().IsBusy()) << action;
    EXPECT_TRUE(TouchManager::Instance().IsHandlingTouches()) << action;
    std::string standing;
    for (const Ref<View>& view : Scenes::FindAll<View>())
      standing += " " + view->Key + std::to_string(int(view->OwnObject().LocalPosition().z));
    return s_trace + standing;
  }
  GameRun game;
};
}  // namespace

TYPE(TracedView, "Test.TracedView") { type.Base<View>(); }
TYPE(MoodyView, "Test.MoodyView") { type.Base<View>(); }

TEST(FlowMoods, WhateverScreensDoOneStandsAndTouchesAreOn) {
  GameRun game;
  AssetFixture assets;
  Log::Print = Log::Printing::Nothing;
  std::vector<std::string> scenes;
  std::string xml = "<flow><action key=\"CLOSE\"/>";
  for (const std::string key : {"A", "B", "C", "D", "E"}) {
    assets.Add<SceneSource>("scenes/Scene" + key, R"({ "objects": [ { "name": "Scene)" + key +
                                                      R"(", "components": { "MoodyView": {} } } ] })");
    scenes.push_back("scenes/Scene" + key);
    const bool isPopup = key > "B";
    xml += "<view key=\"" + key + "\" name=\"Scene" + key + "\"/><action key=\"" + key + "\" view=\"" + key +
           "\" popup=\"" + (isPopup ? "true" : "false") + "\" unstackPreviousPopup=\"" +
           (key == "E" ? "true" : "false") + "\" loading=\"" + (key == "B" ? "true" : "false") + "\"/>";
  }
  assets.Use(scenes);
  FlowManager& flow = FlowManager::Instance();
  FlowDefinitions definitions;
  definitions.Add(xml + "</flow>");
  flow.SetDefinitions(std::move(definitions));
  flow.Initialize("", "", "A");
  flow.Launch();
  const char* actions[] = {"A", "B", "C", "D", "E", "CLOSE", "CLOSE"};
  std::string path;
  for (int i = 0; i < 400; ++i) {
    game.Frames(20);
    ASSERT_FALSE(flow.IsBusy()) << path;
    ASSERT_TRUE(TouchManager::Instance().IsHandlingTouches()) << path;
    ASSERT_TRUE(flow.CurrentView()) << path;
    ASSERT_TRUE(flow.CurrentView()->OwnObject().IsActive()) << path;
    ASSERT_LE(Scenes::All().size(), 6u) << "one that was left stays open:" << path;
    const char* action = actions[Random::Range(0, 7)];
    path += std::string(" ") + action;
    if (path.size() > 40) path.erase(0, 20);
    flow.TriggerAction(action);
  }
  Log::Print = Log::Printing::All;
}

TEST_F(FlowTest, EveryChangeEndsWithTheRightScreenOnTop) {
  EXPECT_EQ(s_trace, "load A,open A,");
  const std::pair<const char*, const char*> steps[] = {
      {"GO_A", "handle A, A0"},
      {"AGAIN", "close A,load A,open A, A0"},
      {"POP", "lose A,load POP,open POP, A0 POP-4"},
      {"TOP", "lose POP,load TOP,open TOP, A0 POP-4 TOP-5"},
      {"CLOSE", "close TOP,gain POP, A0 POP-4"},
      {"TOP", "lose POP,load TOP,open TOP, A0 POP-4 TOP-5"},
      {"GO_A", "close POP,close TOP,gain A, A0"},
      {"NONE", " A0"},
      {"GO_B", "close A,load B,open B, B0"},
      {"POP", "lose B,load POP,open POP, B0 POP-4"},
      {"GO_A", "load A,open A, A0"},  // two are open, and A is not: they are taken away without being asked
  };
  for (const auto& [action, expected] : steps) EXPECT_EQ(After(action), expected) << action;
}

TEST_F(FlowTest, AScreenStandsAgainWhateverFails) {
  EXPECT_EQ(After("LOST_POP"), "lose A,gain A, A0");
  EXPECT_EQ(After("LOST"), "close A,load A,open A, A0");
  EXPECT_EQ(After("CLOSE"), "close A,load A,open A, A0") << "without any screen no action would work";
  EXPECT_EQ(After("BROKEN"), "lose A,load BROKEN,open BROKEN, A0 BROKEN-4");
  EXPECT_EQ(After("CLOSE"), "close BROKEN,gain A, A0");
  After("SLOW");
  s_trace.clear();
  Flow().TriggerAction("GO_A");
  Settle();
  EXPECT_TRUE(Flow().IsBusy());
  DestroyNow(Ref<Object>(Flow().CurrentView()));
  Settle();
  EXPECT_EQ(s_trace, "close SLOW,load A,open A,");
  EXPECT_FALSE(Flow().IsBusy());
}

TEST_F(FlowTest, ParametersComeInOrderAndQueuedActionsAreDoneAfterTheChange) {
  int displayed = 0;
  EXPECT_TRUE(Flow().TriggerAction("POP", {{"SIZE", std::string("big")}, {"FROM", 1}}, [&] { ++displayed; }));
  EXPECT_FALSE(Flow().TriggerAction("GO_B")) << "dropped";
  Settle();
  EXPECT_EQ(displayed, 1);
  const FlowParameters& parameters = Flow().CurrentView().As<TracedView>()->LastParameters;
  EXPECT_EQ(parameters.Get<std::string>("SIZE"), "big");
  EXPECT_EQ(parameters.Get<std::string>("FROM"), "A");
  EXPECT_EQ(parameters.Get<std::string>("ACTION"), "POP");
  EXPECT_THROW(parameters.Get<int>("SIZE"), InvalidCastError);

  After("CLOSE");
  s_trace.clear();
  Flow().TriggerAction("GO_B");
  Flow().TriggerAction("POP");
  Settle();
  Settle();
  EXPECT_EQ(s_trace, "close A,load B,open B,lose B,load POP,open POP,");
}

TEST(FlowRules, SayWhoLeaves) {
  const auto action = [](std::string view, bool isPopup, bool reloads = false, bool all = false,
                         bool previous = false) {
    ActionNode node;
    node.View = std::move(view);
    node.Popup = isPopup;
    node.Reload = reloads;
    node.UnstackAllPopup = all;
    node.UnstackPreviousPopup = previous;
    return node;
  };
  struct Case {
    FlowRules::Keys Open;
    ActionNode Action;
    std::vector<int> Closing;
    bool LosesFocus;
    int Staying;
  };
  const Case cases[] = {
      {{"A"}, action("B", false), {0}, false, 0},
      {{"A"}, action("B", true), {}, true, 1},
      {{"A", "B"}, action("", false), {1}, false, 0},
      {{"A", "B"}, action("A", false), {1}, false, 1},
      {{"A", "B"}, action("C", true, false, false, true), {1}, false, 1},
      {{"A", "B", "C"}, action("D", true, false, true), {1, 2}, false, 1},
      {{"A", "B"}, action("C", false), {}, false, 0},
      {{"A"}, action("A", false), {}, false, 1},
      {{"A", "B"}, action("B", true, true), {1}, false, 1},
  };
  for (const Case& one : cases) {
    const FlowRules::Leaving leaving = FlowRules::WhoLeaves(one.Open, one.Action);
    EXPECT_EQ(leaving.Closing, one.Closing) << one.Action.View;
    EXPECT_EQ(leaving.LosesFocus, one.LosesFocus) << one.Action.View;
    if (!one.Action.View.empty()) {
      EXPECT_EQ(FlowRules::HowManyStay(one.Open, one.Action, one.Action.View), one.Staying) << one.Action.View;
    }
  }
  ViewNode target;
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, &target, -4), -3);
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, &target, -3.5f), -2.9f);
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, nullptr, -9), -2.9f);
}
