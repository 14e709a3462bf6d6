#include <gmock/gmock.h>

#include "animation/clip_player.h"
#include "animation/clip_tracks.h"
#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/loading/animated_loading_screen.h"
#include "game/ui/loading/loading_screen_service.h"
#include "game/ui/loading/loading_transitions.h"
#include "render/screen.h"

namespace {
std::string s_trace;

// A loading screen that takes two frames to come, and two to go.
class TracedScreen : public Component, public ILoadingScreen {
 public:
  std::string_view ID() const override { return "Screen"; }
  void Show() override { StartRoutine(Report("shown,", Shown)); }
  void Hide() override { StartRoutine(Report("hidden,", Hidden)); }

 private:
  Routine Report(const char* what, const Event<Ref<ILoadingScreen>>& event) {
    co_await NextFrame();
    s_trace += what;
    event(this);
  }
};

// A room's stage and its view, as rooms have them: the view has closed when the stage is unloaded.
class ScriptedStage : public Component, public IStage {
 public:
  void Load() override {}
  void Save(bool) override {
    s_trace += "saved,";
    if (s_cannotSave) throw FormatError("broken");
    Saved(this);
  }
  void Unload() override {
    if (OwnObject().IsActive()) StartRoutine(Leave());
  }
  const std::string& Guid() const override { return OwnObject().Name(); }
  Ref<IStageProbe> Probe() const override { return {}; }
  void Add(StageLayer&) override {}
  void Remove(StageLayer&) override {}
  void Add(IStageSpawnPoint&) override {}
  void Remove(IStageSpawnPoint&) override {}
  Ref<IStageLayer> TryGetLayerByID(std::string_view) const override { return {}; }
  Ref<IStageSpawnPoint> TryGetSpawnPoint(std::string_view) const override { return {}; }
  static inline bool s_cannotSave = false;

 protected:
  void OnDestroyed() override { s_trace += "gone,"; }

 private:
  Routine Leave() {
    co_await NextFrame();
    s_trace += "unloaded,";
    Unloaded(this);
  }
};
class ScriptedStageView : public View {
 public:
  void OnViewLoaded(const FlowParameters& parameters) override {
    View::OnViewLoaded(parameters);
    CoreServices::Get<ITheatreService>()->SetActiveStage(GetComponent<ScriptedStage>());
    if (s_hearsFirst) Stage().Unloaded.Add(this, &ScriptedStageView::OnUnloaded);
  }
  bool OnTriggerAction(const std::string&, const FlowParameters& parameters) override {
    return !parameters.Get<bool>("REFUSE");
  }
  static inline bool s_hearsFirst = false;

 protected:
  void StartClosingSequence() override {
    s_trace += "close,";
    if (!s_hearsFirst) Stage().Unloaded.Add(this, &ScriptedStageView::OnUnloaded);
    Stage().Unload();
  }

 private:
  ScriptedStage& Stage() { return *GetComponent<ScriptedStage>(); }
  void OnUnloaded() { OnViewClosed(); }
};
class Theatre : public Object, public ITheatreService {
 public:
  Ref<IStage> ActiveStage() const override { return _stage; }
  void SetActiveStage(Ref<IStage> stage) override { _stage = stage; }

 private:
  Ref<IStage> _stage;
};
class Silence : public View {
 protected:
  void StartOpeningSequence() override {}
};
class Garden : public View {
 public:
  void OnViewOpened() override {
    View::OnViewOpened();
    s_trace += "garden,";
    CoreServices::Get<ILoadingScreensService>()->HideScreen();
  }
};

class LoadingTest : public ::testing::Test, public AssetFixture {
 protected:
  LoadingTest() {
    const auto scene = [&](const std::string& name, const std::string& components) {
      Add<SceneSource>("scenes/" + name,
                       R"({ "objects": [ { "name": ")" + name + R"(", "components": {)" + components + "} } ] }");
    };
    scene("Cover", R"("TracedScreen": {})");
    scene("Bare", "");
    scene("Room", R"("ScriptedStage": {}, "ScriptedStageView": {})");
    scene("Garden", R"("Garden": {})");
    scene("Silence", R"("Silence": {})");
    for (const std::string name : {"Cover", "Bare", "Gone"})
      Add<LoadingScreenDescriptorAsset>(
          name, R"({ "ID": ")" + name + R"(", "SceneReference": ")" + GuidOfPath("scenes/" + name).Digits() + R"(" })");
    Use({"scenes/Room", "scenes/Garden", "scenes/Silence"});
    s_trace.clear();
    ScriptedStageView::s_hearsFirst = ScriptedStage::s_cannotSave = false;
    CoreServices::Own<ITheatreService>(std::make_unique<Theatre>());
    auto service = std::make_unique<LoadingScreenService>(Packaged::Find<LoadingScreenDescriptorAsset>("Cover"));
    for (const char* name : {"Bare", "Gone"}) service->AddScreen(Packaged::Find<LoadingScreenDescriptorAsset>(name));
    Screens = service.get();
    CoreServices::Own<ILoadingScreensService>(std::move(service));
    Screens->LoadingScreenShown.Add(
        &_listener, [](const Ref<ILoadingScreen>& screen) { s_trace += screen ? "covered," : "bare,"; });
    Screens->LoadingScreenHidden.Add(&_listener, [] { s_trace += "clear,"; });

    FlowDefinitions definitions;
    definitions.Add(R"(<flow><view key="ROOM" name="Room"/><view key="GARDEN" name="Garden"/>
                       <view key="SILENCE" name="Silence"/><action key="GO_TO_SILENCE" view="SILENCE"/>
                       <view key="LOST" name="Lost"/><action key="GO_TO_GARDEN" view="GARDEN"/>
                       <action key="GO_TO_ROOM" view="ROOM" reload="true"/><action key="GO_TO_LOST" view="LOST"/></flow>)");
    FlowManager::Instance().SetDefinitions(std::move(definitions));
    FlowManager::Instance().Initialize("", "", "ROOM");
  }
  static bool AreTouchesOn() { return TouchManager::Instance().IsHandlingTouches(); }
  static std::string After(int frames) {
    Frame(frames);
    return std::exchange(s_trace, "");
  }
  LoadingScreenService* Screens;
  GameRun game;

 private:
  Object _listener;
};
}  // namespace

TYPE(TracedScreen, "Test.TracedScreen") { type.Base<Component>(); }
TYPE(ScriptedStage, "Test.ScriptedStage") { type.Base<Component>(); }
TYPE(ScriptedStageView, "Test.ScriptedStageView") { type.Base<View>(); }
TYPE(Silence, "Test.Silence") { type.Base<View>(); }
TYPE(Garden, "Test.Garden") { type.Base<View>(); }

TEST_F(LoadingTest, AnimatedScreensGoRoundAtLeastOnceAndNeverWaitForMissingClips) {
  const auto clip = [](const char* name, float seconds) {
    return AnimationClip::Make(name, seconds, WrapMode::Once, {});
  };
  for (const bool hasClips : {true, false}) {
    SceneObject& object = SceneObject::Create("Screen");
    ClipPlayer& player = object.AddComponent<ClipPlayer>();
    if (hasClips) player.Clips = {clip("Start", 0.1f), clip("Cycle", 0.2f), clip("End", 0.1f)};
    AnimatedLoadingScreen& screen = object.AddComponent<AnimatedLoadingScreen>();
    std::string told;
    screen.Show([&] { told += "shown "; }, {});
    screen.Hide([&] { told += "hidden "; });
    int frames = 0;
    for (; screen.IsBusy() && frames < 100; ++frames) Frame();
    EXPECT_EQ(told, "shown hidden ");
    EXPECT_NEAR(frames, hasClips ? 24 : 0, 3);
    EXPECT_FALSE(object.IsActive());
  }
}

TEST_F(LoadingTest, AScreenCoversUntilItIsToldToGo) {
  Screens->ShowScreen("COVER", false);
  EXPECT_FALSE(AreTouchesOn());
  EXPECT_THROW(Screens->ShowScreen(), InvalidOperationError);
  EXPECT_EQ(After(6), "shown,covered,");
  EXPECT_TRUE(Screen::IsCovered) << "nobody draws what nobody sees, or waits for it";
  EXPECT_TRUE(Screens->IsLoadingScreenActive());
  Screens->HideScreen();
  EXPECT_EQ(After(6), "hidden,clear,");
  EXPECT_FALSE(Screen::IsCovered);
  EXPECT_TRUE(AreTouchesOn());
  EXPECT_FALSE(Screens->IsLoadingScreenActive());
  EXPECT_TRUE(Scenes::FindAll<TracedScreen>().empty());

  Screens->ShowScreen();
  Screens->HideScreen();  // while it loads
  EXPECT_EQ(After(10), "shown,covered,hidden,clear,");
  EXPECT_TRUE(AreTouchesOn());
}

TEST_F(LoadingTest, WhoeverWaitsForAScreenThatIsNotThereGoesOn) {
  for (const char* id : {"Bare", "Gone", "Unknown"}) {
    Screens->ShowScreen(id, false);
    EXPECT_EQ(After(6), "bare,") << id;
    EXPECT_TRUE(AreTouchesOn()) << id;
    EXPECT_FALSE(Screens->IsLoadingScreenActive()) << id;
  }
  Screens->ShowScreen("Gone", false);
  Screens->HideScreen();
  EXPECT_EQ(After(6), "bare,clear,");
  EXPECT_TRUE(Scenes::All().size() <= 2) << "the scene without a screen stays open";
}

TEST_F(LoadingTest, ARoomIsSavedClosedAndUnloadedBeforeTheNextScreenOpens) {
  for (const bool hearsFirst : {false, true}) {
    ScriptedStageView::s_hearsFirst = hearsFirst;
    if (hearsFirst) {
      FlowManager::Instance().TriggerAction("GO_TO_ROOM");
    } else {
      FlowManager::Instance().Launch();
    }
    After(10);
    ASSERT_EQ(Scenes::FindAll<ScriptedStage>().size(), 1u);
    EXPECT_TRUE(StageLoadingScreenTransitionOperation::Execute("GO_TO_GARDEN"));
    EXPECT_FALSE(StageLoadingScreenTransitionOperation::Execute("GO_TO_GARDEN")) << "a second tap";
    // The flow closes the view a second time, with the action's parameters.
    EXPECT_EQ(After(30), "shown,covered,saved,close,unloaded,close,gone,garden,hidden,clear,") << hearsFirst;
    EXPECT_TRUE(Scenes::FindAll<ScriptedStage>(Inactive::Include).empty());
    EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "GARDEN");
    EXPECT_FALSE(FlowManager::Instance().IsBusy());
    EXPECT_TRUE(AreTouchesOn());
  }
}

TEST_F(LoadingTest, ARoomThatCannotLeadOnOpensAgainAndOneThatCannotSaveIsLeft) {
  FlowManager::Instance().Launch();
  After(10);
  StageLoadingScreenTransitionOperation::Execute("GO_TO_GARDEN", {{"REFUSE", true}});
  EXPECT_EQ(After(30), "shown,covered,saved,close,unloaded,gone,hidden,clear,");
  ASSERT_TRUE(FlowManager::Instance().CurrentView());
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "ROOM");
  EXPECT_TRUE(AreTouchesOn());

  ScriptedStage::s_cannotSave = true;
  StageLoadingScreenTransitionOperation::Execute("GO_TO_GARDEN", {}, "Gone");
  EXPECT_EQ(After(30), "bare,saved,close,unloaded,close,gone,garden,clear,");
  EXPECT_TRUE(AreTouchesOn());
}

TEST_F(LoadingTest, TouchesComeBackWithWhoeverEndsLast) {
  FlowManager& flow = FlowManager::Instance();
  flow.Launch();
  After(10);
  Screens->ShowScreen();
  flow.TriggerAction("GO_TO_ROOM");
  After(20);
  EXPECT_FALSE(flow.IsBusy());
  EXPECT_FALSE(AreTouchesOn());
  flow.TriggerAction("GO_TO_SILENCE");
  Screens->HideScreen();
  After(20);
  EXPECT_FALSE(Screens->IsLoadingScreenActive());
  EXPECT_FALSE(AreTouchesOn());
  flow.CurrentView()->OnViewOpened();
  EXPECT_TRUE(AreTouchesOn());
}

TEST_F(LoadingTest, NoTransitionLeavesTheScreenStanding) {
  FlowManager::Instance().Launch();
  After(10);
  FlowManager::Instance().TriggerAction("GO_TO_SILENCE");
  EXPECT_TRUE(StageLoadingScreenTransitionOperation::Execute("GO_TO_GARDEN"));
  After(30);
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "SILENCE") << "it waits for the change that runs";
  FlowManager::Instance().CurrentView()->OnViewOpened();
  After(30);
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "GARDEN");
  EXPECT_FALSE(LoadingScreenTransitionOperation::Execute("NONE"));
  EXPECT_EQ(After(10), "");
  EXPECT_TRUE(LoadingScreenTransitionOperation::Execute("GO_TO_LOST"));
  After(30);
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "GARDEN");
  EXPECT_FALSE(Screens->IsLoadingScreenActive());
  EXPECT_TRUE(AreTouchesOn());
}
