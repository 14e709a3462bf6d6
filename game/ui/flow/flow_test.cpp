/*
 * Drives the flow manager through scenes made from text, whose views write what they are asked
 * into a shared trace and end their sequences in a manner the test picks. The fixture launches a
 * flow on view A; a test then triggers actions, lets frames pass and compares the trace and the
 * standing views with a string. One test uses views of random behaviour instead and checks only
 * what must hold after each change. The last two do without the manager: they check how
 * definitions are read and merged, and who leaves for an action.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "data/text.h"
#include "game/core/game_run_fixture.h"
#include "game/core/time/delay_call.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/flow_rules.h"
#include "object/log.h"
#include "object/random.h"

using ::testing::ElementsAre;
using ::testing::StartsWith;

namespace {
std::string s_trace;

// Late reports a frame after it is asked, AlsoUnasked adds false reports after opening,
// DiesClosing is destroyed in place of reporting its close, Throws fails where it should report,
// and Silent leaves its change unfinished.
enum class Manner { AtOnce, Late, AlsoUnasked, DiesClosing, Throws, Silent };
Manner s_manner = Manner::AtOnce;

// Writes down what it is told, and reports in the manner of the test.
class TracedView : public View {
 public:
  // Only Late and Throws load at all. Late holds the change up for one frame; Throws fails after
  // StartLoading, so IsLoading stays true and nothing here takes it back.
  void OnViewLoading(const FlowParameters&) override {
    if (s_manner != Manner::Late && s_manner != Manner::Throws) return;
    StartLoading();
    Report([this] { StopLoading(); });
  }
  void OnViewLoaded(const FlowParameters& parameters) override {
    Note("load");
    View::OnViewLoaded(parameters);
  }
  void HandleAction(const std::string&, const FlowParameters&) override { Note("handle"); }
  bool OnTriggerAction(const std::string&, const FlowParameters& parameters) override {
    return !parameters.Get<bool>("REFUSE");
  }
  void OnViewOpened() override {
    View::OnViewOpened();
    if (s_manner == Manner::AlsoUnasked) DelayCall::ByOneFrame(this, &TracedView::PretendToClose);
  }

 protected:
  void StartOpeningSequence() override {
    Note("open"), Report([this] { OnViewOpened(); });
  }
  void StartFocusGainingSequence() override {
    Note("gain"), Report([this] { OnFocusGain(); });
  }
  void StartFocusLosingSequence() override {
    Note("lose"), Report([this] { OnFocusLost(); });
  }
  void StartClosingSequence() override {
    Note("close");
    // The view goes without OnViewClosed. The expected traces are the same as for the other
    // manners, so the change has to go on without that report.
    if (s_manner == Manner::DiesClosing) return DestroyLater(Ref<Object>(this));
    Report([this] { OnViewClosed(); });
  }

 private:
  // Called before Report, so the entry is there even when the report throws or comes late; this
  // lets one table of steps serve several manners.
  void Note(const char* what) const { s_trace += std::string(what) + " " + Key + ","; }
  // AtOnce, AlsoUnasked and DiesClosing reach the last line, so the flow manager hears the report
  // before its own call to the view has returned.
  void Report(const std::function<void()>& report) {
    if (s_manner == Manner::Throws) throw FormatError("broken");
    if (s_manner == Manner::Late) return DelayCall::ByOneFrame(this, report);
    if (s_manner != Manner::Silent) report();
  }
  // Two reports nobody asked for. The first sets the state to Closed; OnFocusGain has to come
  // second, as it sets Opened again, which After checks.
  void PretendToClose() {
    OnViewClosed();
    OnFocusGain();
  }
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
    // One case in six dies unreported. Range leaves out its upper bound, as the index into the
    // seven actions below also needs.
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

// SceneLost is never added and SceneEmpty holds no view, so LOST and EMPTY cannot be shown. OWN is
// defined inside view A only. SIZE is given by both the action and the view POP, to see which
// wins. The reload of AGAIN must read as true in spite of its spaces and capitals.
constexpr const char* Definitions = R"(<flow>
  <action key="GO_A" view="A"/> <action key="GO_B" view="B"/> <action key="AGAIN" view="A" reload=" TRUE "/>
  <action key="POP" view="POP" popup="true" queue="true"> <parameter key="SIZE">small</parameter>
    <parameter key="ACTION">never</parameter> </action>
  <action key="TOP" view="TOP" popup="true"/> <action key="NOTE" view="NOTE" popup="true" overlay="false"/>
  <action key="ALONE" view="NOTE" popup="true" unstackAllPopup="true"/>
  <action key="INSTEAD" view="TOP" popup="true" unstackPreviousPopup="true"/> <action key="CLOSE"/>
  <action key="LOST" view="LOST"/> <action key="LOST_POP" view="LOST" popup="true"/>
  <action key="EMPTY" view="EMPTY" popup="true"/> <action key="COVERED" view="B" loading="true"/>
  <view key="A" name="SceneA"> <action key="OWN" view="TOP" popup="true" queue="true"/> </view>
  <view key="B" name="SceneB"/> <view key="TOP" name="SceneTop"/> <view key="NOTE" name="SceneNote"/>
  <view key="POP" name="ScenePop"> <parameter key="SIZE">tiny</parameter> <parameter key="SHAPE">round</parameter> </view>
  <view key="LOST" name="SceneLost"/> <view key="EMPTY" name="SceneEmpty"/>
</flow>)";

// Takes two frames to come, and two to go.
class SlowLoadingScreen : public LoadingScreen {
 protected:
  void StartShowSequence() override { DelayCall::ByOneFrame(this, &SlowLoadingScreen::OnShown); }
  void StartHideSequence() override { DelayCall::ByOneFrame(this, &SlowLoadingScreen::OnHidden); }
};

// A test on this fixture starts with A open and settled. Log lines other than plain messages are
// kept in logged instead of being printed; the destructor turns printing on again for the tests
// that follow.
class FlowTest : public ::testing::Test, public AssetFixture {
 protected:
  FlowTest() {
    std::vector<std::string> scenes = {"scenes/SceneEmpty"};
    Add<SceneSource>("scenes/SceneEmpty", R"({ "objects": [ { "name": "Somebody" } ] })");
    for (const std::string name : {"SceneA", "SceneB", "ScenePop", "SceneTop", "SceneNote"}) {
      Add<SceneSource>("scenes/" + name,
                       R"({ "objects": [ { "name": ")" + name + R"(", "components": { "TracedView": {} } } ] })");
      scenes.push_back("scenes/" + name);
    }
    Add<Template>("Overlay", "{}");
    AddData("XML/Flow/Screens", Definitions);
    Use(scenes);
    s_trace.clear();
    s_manner = Manner::AtOnce;
    Log::Print = Log::Printing::Nothing;
    Log::Written.Add(&owner, [this](const LogLine& line) {
      if (line.Kind != LogKind::Message) logged.push_back(line.Text);
    });
    Flow().SetOverlayTemplate(Packaged::Find<Template>("Overlay"));
    Flow().Launch("XML/Flow", "", "A");
    Settle();
  }
  ~FlowTest() override { Log::Print = Log::Printing::All; }
  static FlowManager& Flow() { return FlowManager::Instance(); }
  static bool AreTouchesOn() { return TouchManager::Instance().IsHandlingTouches(); }
  static void Settle() { Frame(14); }
  // What happened, which views stand now at which depth, and the overlay's.
  static std::string After(const std::string& action) {
    // Needs a settled flow and checks that it leaves one. With A and POP open, the action TOP
    // gives "lose POP,load TOP,open TOP," from the trace, then " A0 POP-4 TOP-5" for the views and
    // " ~-4" for the overlay.
    s_trace.clear();
    Flow().TriggerAction(action);
    Settle();
    EXPECT_FALSE(Flow().IsBusy()) << action;
    EXPECT_TRUE(AreTouchesOn()) << action;
    EXPECT_EQ(Flow().CurrentView()->State(), ViewStateId::Opened) << action;
    std::string standing;
    const auto depth = [](const SceneObject& object) { return NumberText(object.LocalPosition().z); };
    for (const Ref<View>& view : Scenes::FindAll<View>()) standing += " " + view->Key + depth(view->OwnObject());
    if (const Ref<SceneObject> overlay = Scenes::FindActive("Overlay")) standing += " ~" + depth(*overlay);
    return s_trace + standing;
  }
  GameRun game;
  Object owner;
  std::vector<std::string> logged;
};
}  // namespace

TYPE(TracedView, "Test.TracedView") { type.Base<View>(); }
TYPE(MoodyView, "Test.MoodyView") { type.Base<View>(); }

// Chance picks both moods and actions, so no order of calls can be expected. What must hold is
// that 20 frames after each action the manager is idle, touches are on and an active view stands.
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
  // CLOSE is listed twice, so it is drawn twice as often as any other action and popups are taken
  // away as well as stacked.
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

TEST_F(FlowTest, EveryChangeEndsWithTheRightScreenOnTopHoweverViewsReport) {
  EXPECT_EQ(s_trace, "load A,open A,");
  // Each step starts where the one before ended, so their order matters; the last returns to A
  // alone, ready for the next manner. The first popup stands at -4, each further one 1 nearer, and
  // the overlay 1 behind the top. NOTE asks for no overlay: over A there is none, but over POP the
  // one already there moves to -5, just behind NOTE at -6.
  const std::pair<const char*, const char*> steps[] = {
      {"GO_A", "handle A, A0"},
      {"AGAIN", "close A,load A,open A, A0"},
      {"POP", "lose A,load POP,open POP, A0 POP-4 ~-3"},
      {"TOP", "lose POP,load TOP,open TOP, A0 POP-4 TOP-5 ~-4"},
      {"CLOSE", "close TOP,gain POP, A0 POP-4 ~-3"},
      {"INSTEAD", "close POP,load TOP,open TOP, A0 TOP-4 ~-3"},
      {"POP", "lose TOP,load POP,open POP, A0 TOP-4 POP-5 ~-4"},
      {"NOTE", "lose POP,load NOTE,open NOTE, A0 TOP-4 POP-5 NOTE-6 ~-5"},
      {"CLOSE", "close NOTE,gain POP, A0 TOP-4 POP-5 ~-4"},
      {"ALONE", "close TOP,close POP,load NOTE,open NOTE, A0 NOTE-4 ~-3"},
      {"GO_A", "close NOTE,gain A, A0"},
      {"NOTE", "lose A,load NOTE,open NOTE, A0 NOTE-4"},
      {"CLOSE", "close NOTE,gain A, A0"},
      {"NONE", " A0"},
      {"GO_B", "close A,load B,open B, B0"},
      {"POP", "lose B,load POP,open POP, B0 POP-4 ~-3"},
      {"GO_A", "load A,open A, A0"},  // two are open, and A is not: they are taken away without being asked
  };
  // Silent is left out: its change does not end, and After would fail on IsBusy.
  for (const Manner manner : {Manner::AtOnce, Manner::Late, Manner::AlsoUnasked, Manner::DiesClosing, Manner::Throws}) {
    s_manner = manner;
    for (const auto& [action, expected] : steps)
      ASSERT_EQ(After(action), expected) << action << " in manner " << int(manner);
    EXPECT_LE(Scenes::All().size(), 2u);
  }
}

TEST_F(FlowTest, AScreenStandsAgainWhateverIsMissing) {
  const size_t scenes = Scenes::All().size();
  // For a popup A only lost focus, so it can gain it back. For LOST, further down, A has already
  // closed and must be loaded and opened anew.
  EXPECT_EQ(After("LOST_POP"), "lose A,gain A, A0") << "and no overlay takes its touches";
  EXPECT_EQ(After("EMPTY"), "lose A,gain A, A0");
  EXPECT_EQ(After("LOST"), "close A,load A,open A, A0");
  EXPECT_EQ(logged.size(), 3u);
  EXPECT_EQ(After("CLOSE"), "close A,load A,open A, A0") << "without any screen no action would work";
  EXPECT_EQ(Scenes::All().size(), scenes);

  // The callback throws once B is displayed. B must stand all the same with the manager idle; the
  // undefined action NONE shows this, as it changes nothing itself.
  Flow().TriggerAction("GO_B", {}, [] { throw FormatError("broken"); });
  Settle();
  EXPECT_EQ(After("NONE"), " B0");
}

TEST_F(FlowTest, ASilentViewIsNamedOnce) {
  s_manner = Manner::Silent;
  Flow().TriggerAction("GO_B");
  // 95 steps of 0.1 make 9.5 and log nothing; 120 more make 21.5, by which exactly one line has
  // come. It names A, which was asked to close before B could load.
  GameRun::Frames(95, 0.1f);
  EXPECT_THAT(logged, ElementsAre());
  GameRun::Frames(120, 0.1f);
  EXPECT_THAT(logged, ElementsAre(StartsWith("The view A has not reported")));
  EXPECT_TRUE(Flow().IsBusy());
}

TEST_F(FlowTest, RedirectsLeadOnlyToViewsThatAreDefined) {
  std::string answer;
  Flow().RedirectAction.Add(&owner, [&](const ActionNode&, std::string& key) { key = answer; });
  answer = "A";
  // The redirect is asked for after A has been told to close. As the new target is A itself, it
  // gains focus instead of being loaded again.
  EXPECT_EQ(After("GO_B"), "close A,gain A, A0");
  answer = "NOWHERE";
  EXPECT_EQ(After("GO_B"), "close A,load B,open B, B0");
  answer = "TOP";
  // The redirect changes the view but not the way it opens: GO_A is no popup, so TOP replaces B
  // and stands at depth 0.
  EXPECT_EQ(After("GO_A"), "close B,load TOP,open TOP, TOP0");
}

TEST_F(FlowTest, ParametersComeInOrderAndAViewMayRefuse) {
  EXPECT_FALSE(Flow().TriggerAction("POP", {{"REFUSE", true}}));
  EXPECT_TRUE(AreTouchesOn());
  int displayed = 0;
  EXPECT_TRUE(
      Flow().TriggerAction("POP", {{"SIZE", "big"}, {"FROM", 1}, {"AT", 0.5}, {"FLOOR", 2}}, [&] { ++displayed; }));
  // GO_B has no queue attribute, so it is lost while POP is still opening.
  EXPECT_FALSE(Flow().TriggerAction("GO_B")) << "dropped";
  Settle();
  EXPECT_EQ(displayed, 1);
  const FlowParameters& parameters = Flow().CurrentView()->Parameters();
  // The caller's SIZE beats "small" from the action and "tiny" from the view, while SHAPE is given
  // by the view alone. FROM and ACTION are filled in by the flow, over what the caller and the
  // definition put there.
  EXPECT_EQ(parameters.Get<std::string>("SIZE"), "big");
  EXPECT_EQ(parameters.Get<float>("AT"), 0.5f);
  EXPECT_EQ(parameters.Get<float>("FLOOR"), 2);
  EXPECT_EQ(parameters.Get<std::string>("SHAPE"), "round");
  EXPECT_EQ(parameters.Get<std::string>("FROM"), "A");
  EXPECT_EQ(parameters.Get<std::string>("ACTION"), "POP");
  EXPECT_THROW(parameters.Get<int>("SIZE"), InvalidCastError);
}

TEST_F(FlowTest, QueuedActionsFollowTheChangeUnlessTheirViewHasGone) {
  for (const Manner manner : {Manner::AtOnce, Manner::Late}) {
    s_manner = manner;
    s_trace.clear();
    // No frame passes between the three. GO_B starts the change while OWN and POP wait. OWN
    // belongs to view A, so it is dropped once B stands; POP is defined for the whole flow and is
    // carried out.
    for (const char* action : {"GO_B", "OWN", "POP"}) Flow().TriggerAction(action);
    Settle();
    Settle();
    EXPECT_EQ(s_trace, "close A,load B,open B,lose B,load POP,open POP,");
    EXPECT_EQ(After("GO_A"), "load A,open A, A0") << "what A had asked for is forgotten";
  }
}

// A gate, and what it guards.
TEST_F(FlowTest, APopupStaysUntilWhatFollowsItStands) {
  // When POP is accepted, NOTE has to stay until POP stands, so at least two views are found in
  // each frame. When POP is refused, NOTE goes and A is left alone. The CLOSE at the end brings
  // the first round back to A.
  for (const bool follows : {true, false}) {
    After("NOTE");
    Flow().TriggerAction("CLOSE");
    Flow().TriggerAction("POP", {{"REFUSE", !follows}});
    for (int frame = 0; follows && frame < 14; ++frame) {
      Frame();
      EXPECT_GT(Scenes::FindAll<View>().size(), 1) << "only the screen behind both is seen in frame " << frame;
    }
    Settle();
    EXPECT_EQ(Flow().CurrentView()->Key, follows ? "POP" : "A");
    EXPECT_EQ(Scenes::FindAll<View>().size(), follows ? 2 : 1);
    if (follows) After("CLOSE");
  }
}

TEST_F(FlowTest, TheLoadingScreenStandsFromBeforeTheOldViewGoesUntilTheNewOneOpens) {
  Flow().SetLoadingScreen(SceneObject::Create("Cover").AddComponent<SlowLoadingScreen>());
  // The callbacks write down what holds at that moment: SceneA must still be active when the cover
  // is complete, and the manager must still be busy with touches off when the cover is gone, as B
  // has yet to open.
  Flow().OnLoadingScreenShown = [] { s_trace += Scenes::FindActive("SceneA") ? "shown over A," : "shown,"; };
  Flow().OnLoadingScreenHidden = [] { s_trace += Flow().IsBusy() && !AreTouchesOn() ? "hidden," : "idle too soon,"; };
  EXPECT_EQ(After("COVERED"), "close A,shown over A,load B,hidden,open B, B0");
  EXPECT_EQ(Flow().GetLoadingScreen()->OwnObject().LocalPosition().z, -75);
}

TEST_F(FlowTest, ALaunchMayBringAnActionAlong) {
  After("POP");
  s_trace.clear();
  // The callback runs once B is open and before TOP is triggered over it. A and POP, left from the
  // earlier flow, go without being asked to close.
  Flow().LaunchWithAction("XML/Flow", "B", true, [] { s_trace += "displayed,"; }, "TOP", {});
  Settle();
  EXPECT_EQ(s_trace, "load B,open B,displayed,lose B,load TOP,open TOP,");
  EXPECT_FALSE(Flow().IsViewOnTheStack("A"));
}

TEST(FlowDefinitions, TheFirstFileWinsAndOverridesReplaceWholeViews) {
  GameRun game;
  AssetFixture assets;
  assets.AddData("XML/Flow/b", R"(<flow popupDepth=" -7e0 "><action key="CLOSE" view="B"/><view key="A" name="Later"/>
    <view name="NoKey"/><view key="B" overlayOffset="-0.5"><action key="OWN"/></view></flow>)");
  assets.AddData("XML/Flow/a", R"(<flow popupDepth="-1"><action key="CLOSE" loading="yes"/><view key="A" name="First">
    <action key="OWN"/></view></flow>)");
  assets.AddData("XML/FlowOverrides", R"(<flow popupDepth="-9"><action key="CLOSE" view="A"/><view key="A"/></flow>)");
  assets.AddData("XML/Broken", "<flow><view></flow>");
  assets.Use();
  // File a counts before b although b was added first: A is named First and CLOSE has no view. The
  // view without a key is skipped, which leaves two.
  FlowDefinitions definitions = FlowDefinitions::Load("XML/Flow");
  EXPECT_EQ(definitions.Views.size(), 2u);
  EXPECT_EQ(definitions.FindView("A")->Name, "First");
  EXPECT_EQ(definitions.FindView("B")->OverlayOffset, -0.5f);
  EXPECT_EQ(definitions.FindAction("CLOSE")->View, "");
  EXPECT_FALSE(definitions.FindAction("CLOSE")->Loading);
  definitions.LoadOverrides("XML/FlowOverrides");
  EXPECT_EQ(definitions.FindAction("CLOSE")->View, "A");
  // The override's A is not merged with the old one, so OWN is gone; B is not overridden and keeps
  // its own.
  EXPECT_FALSE(definitions.FindView("A")->GetAction("OWN"));
  EXPECT_TRUE(definitions.FindView("B")->GetAction("OWN"));
  // Depths go the other way than views: the later file b replaces -1 by -7. The -9 of the
  // overrides is not taken.
  EXPECT_EQ(definitions.Depths.Popup, -7);
  // Broken overrides throw to the caller, whereas a broken or missing flow gives empty
  // definitions.
  EXPECT_THROW(definitions.LoadOverrides("XML/Broken"), FormatError);
  for (const char* path : {"XML/Broken", "XML/Missing"}) EXPECT_TRUE(FlowDefinitions::Load(path).Views.empty()) << path;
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
  // With A and B open, going to A closes B, index 1, and keeps one. Going to C, which is not open
  // and no popup, asks nobody and keeps none: both are taken away without a closing sequence.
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
  // The overlay belongs 1 behind the top view, so -4 gives -3; -3.5 would give -2.5 but is held at
  // -2.9. Without a target it is -2.9 even for a top depth of -9.
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, &target, -4), -3);
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, &target, -3.5f), -2.9f);
  EXPECT_FLOAT_EQ(FlowRules::OverlayDepth({}, nullptr, -9), -2.9f);
}
