/*
 * Plays whole starts frame by frame and checks what began, in what order and what was logged.
 * Modules, errands and the action write to one shared trace, and StartOfTest builds a starter from
 * the lists it is given. The tests cover failing, late and halting modules, damaged errands, how
 * long assets live, the lingering screen and default settings.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/core/game_run_fixture.h"
#include "game/core/startup/app_initializer.h"
#include "game/core/startup/game_initializer.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

using ::testing::ElementsAre;

namespace {
// Outlives a single test, so those that compare it clear it first.
std::string s_trace;

class Saver : public ModuleInitializer<> {
 public:
  std::string Letter = "s";
  bool IsLate = false, Fails = false;
  // Makes the protected OnSuccess callable, so a test decides when a late module reports.
  void Report() { OnSuccess(); }

 protected:
  void InitializeModule() override {
    s_trace += Letter;
    // The letter is already in the trace, so a module that fails here still shows that it was
    // begun. Fail throws, and nothing is reported as success.
    if (Fails) Fail("no disk");
    if (!IsLate) OnSuccess();
  }
  bool IsModuleInitialized() const override { return true; }
};

class Note : public ScriptableAction {
 public:
  void Invoke() override { s_trace += "!"; }
};

// One of the many that the game initializer begins.
class Errand : public ScriptableInitializer {
 public:
  bool HasDamagedFile = false;
  void Initialize() override {
    s_trace += Name();
    // Throws without calling OnFailure, so the game initializer has to notice the failure by the
    // exception.
    if (HasDamagedFile) throw FormatError("half a file");
    OnSuccess();
  }
};
constexpr const char* ErrandType = "Test.StartUp.Errand";

class ScreenSettings : public ModuleSettings {};
class ScreenInitializer : public ModuleInitializer<ScreenSettings> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};
}  // namespace

TYPE(Saver, "Test.StartUp.Saver") { type.Base<ModuleInitializer<>>(); }
TYPE(Errand, ErrandType) {
  type.Base<ScriptableInitializer>();
  type.Field("HasDamagedFile", &Errand::HasDamagedFile);
}

// Lets a test fill what a scene's data would.
struct StartOfTest {
  std::vector<Handle<ModuleInitializer<>>> Modules;
  std::vector<Handle<ScriptableAction>> Actions;
};
template <>
struct TypeDescriber<StartOfTest> {
  // Writes private fields of AppInitializer, which TypeDescriber can reach. The object is inactive
  // meanwhile, because OnWake copies the module list and would find it empty.
  static void Start(const StartOfTest& start) {
    SceneObject& object = SceneObject::Create("Start");
    object.SetActive(false);
    AppInitializer& initializer = object.AddComponent<AppInitializer>();
    initializer._moduleInitializers = start.Modules;
    initializer._postInitializationActions = start.Actions;
    object.SetActive(true);
  }
};

namespace {
Handle<Saver> Module(std::string letter, bool fails = false) {
  auto module = MakeAsset<Saver>("Saver");
  module->Letter = std::move(letter);
  module->Fails = fails;
  return module;
}
}  // namespace

TEST(StartUp, BeginsOneModuleAFrameAndGoesOnAfterFailures) {
  GameRun game;
  s_trace.clear();
  std::vector<std::string> warnings;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { warnings.push_back(line.Text); });

  const auto failing = Module("f", true), dependent = Module("d"), late = Module("l");
  // The null is skipped, one has failed and the last was never begun, so the warning names Saver
  // twice.
  dependent->Dependencies = {nullptr, failing, MakeAsset<Saver>()};
  late->IsLate = true;
  TypeDescriber<StartOfTest>::Start({{Module("a"), nullptr, failing, dependent, late}, {nullptr, MakeAsset<Note>()}});
  // Frame 2 goes to the null entry. In frame 4 "d" fails on its dependencies before it can write
  // its letter. "l" begins in frame 5 and the start then waits for its report.
  for (const char* expected : {"a", "a", "af", "af", "afl", "afl", "afl"}) {
    game.Frames(1);
    EXPECT_EQ(s_trace, expected);
  }
  late->Report();
  // The first of these frames finds no module pending and no game initializer, so the action runs
  // straight away; the others show that it runs once.
  game.Frames(3);
  EXPECT_EQ(s_trace, "afl!");
  EXPECT_THAT(warnings, ElementsAre("Saver: no disk", "Saver: Uninitialized dependencies (Saver, Saver).",
                                    "Missing GameInitializer (\"Resources/Initialization/GameInitializer\")."));
}

// All errands begin in one frame; then the screen gives way to the first place. Only one that halts keeps it.
TEST(StartUp, ADamagedFileDoesNotKeepTheChildAtTheStartScreen) {
  struct Case {
    const char *Errand, *Trace;
    std::vector<std::string> Logged;
  };
  // In the first case y's error is logged, z still begins, and the screen hides before the action
  // adds "!". In the second the error leaves the list before z, and StartGame logs it once,
  // without the line that names y.
  for (const Case& one :
       {Case{R"({ "HasDamagedFile": true })", "mxyz(hidden)!", {"half a file", "y failed to initialize."}},
        Case{R"({ "HasDamagedFile": true, "HaltOnFailure": true })", "mxy", {"half a file"}}}) {
    AssetFixture assets;
    GameRun game;
    assets.Add<Errand>("x", "{}");
    assets.Add<Errand>("y", one.Errand);
    assets.Add<Errand>("z", "{}");
    assets.Add<Vantor::VIX::Initialization::GameInitializer>("Initialization/GameInitializer",
                                                             R"({ "ScriptableInitializers": ["#0", "#1", "#2"] })",
                                                             {{"x", ErrandType}, {"y", ErrandType}, {"z", ErrandType}});
    assets.Add<Template>("screen", R"({ "components": { "InitializationScreen": {} } })");
    assets.Use();
    s_trace.clear();
    std::vector<std::string> logged;
    Object listener;
    Log::Written.Add(&listener, [&](const LogLine& line) { logged.push_back(line.Text); });
    AppInitializer::Show(*Packaged::Find<Template>("screen"));
    Scenes::FindAll<InitializationScreen>().at(0)->Hidden.Add(&listener, [] { s_trace += "(hidden)"; });

    TypeDescriber<StartOfTest>::Start({{Module("m")}, {MakeAsset<Note>()}});
    game.Frames(1);
    EXPECT_EQ(s_trace, "m");
    // The queue is empty now, so errands, hiding and action all fall into this one frame.
    game.Frames(1);
    EXPECT_EQ(s_trace, one.Trace);
    EXPECT_EQ(logged, one.Logged);
    // The hidden screen is destroyed later, not at once, so it gets one more frame before the
    // search.
    game.Frames(1);
    EXPECT_EQ(Scenes::FindAll<InitializationScreen>().empty(), s_trace.ends_with("!"));
  }
}

TEST(StartUp, WhatWasStartedOutlastsTheFirstSceneAndACleanUp) {
  AssetFixture assets;
  GameRun game;
  assets.Add<Errand>("x", "{}");
  assets.Add<Vantor::VIX::Initialization::GameInitializer>(
      "Initialization/GameInitializer", R"({ "ScriptableInitializers": ["#0"] })", {{"x", ErrandType}});
  assets.Use();
  // Gives the test's own handle away. The Ref beside it does not keep the module loaded, so what
  // holds it later is the list of started initializers.
  Handle<Saver> held = Module("m");
  const Ref<Saver> module = held;
  TypeDescriber<StartOfTest>::Start({{std::exchange(held, nullptr)}, {}});
  // One frame for the module, one for the game initializer and its errand.
  game.Frames(2);
  const Ref<Errand> errand = Packaged::Find<Errand>("x");
  DestroyNow(Scenes::FindActive("Start"));
  Assets::ReleaseUnused();
  game.Frames(3);
  // Unloading would also have cleared the success flag. The errand is held through the list of the
  // game initializer, which is itself among those started.
  EXPECT_TRUE(module && module->IsInitialized());
  EXPECT_TRUE(errand && errand->IsInitialized());
}

TEST(StartUp, AModuleThatHaltsKeepsTheScreenUnlessAnotherReportsBehindIt) {
  AssetFixture assets;
  GameRun game;
  assets.Add<Saver>("halting", R"({ "HaltOnFailure": true })");
  assets.Use();
  s_trace.clear();
  const Handle<Saver> late = Module("l"), halting = Packaged::Find<Saver>("halting");
  late->IsLate = halting->Fails = true;
  TypeDescriber<StartOfTest>::Start({{late, halting}, {MakeAsset<Note>()}});
  game.Frames(5);
  // "s" is the packaged module's default letter. It failed as the last in the queue, so
  // _currentInitializer stays set and "!" does not come.
  EXPECT_EQ(s_trace, "ls");
  // A success clears _currentInitializer whichever module it stands for, so the next frame starts
  // the game.
  late->Report();
  game.Frames(1);
  EXPECT_EQ(s_trace, "ls!");
}

TEST(StartUp, NothingEmptyComesBetweenTheScreenAndTheFirstPlace) {
  AssetFixture assets;
  GameRun game;
  assets.Add<Template>("screen", R"({ "components": { "LingeringInitializationScreen": {} } })");
  assets.Add<SceneSource>("Room", R"({ "objects": [] })");
  assets.Use({"Room"});
  const auto showAndHide = [] {
    AppInitializer::Show(*Packaged::Find<Template>("screen"));
    Scenes::FindAll<InitializationScreen>().at(0)->Hide();
  };
  showAndHide();
  // With no starter about, the screen waits for a scene or for its three seconds; two frames bring
  // neither.
  game.Frames(2);
  EXPECT_EQ(Scenes::FindAll<InitializationScreen>().size(), 1u);
  Scenes::LoadNow("Room", SceneMode::Add);
  game.Frames(1);
  EXPECT_TRUE(Scenes::FindAll<InitializationScreen>().empty());

  showAndHide();
  // One frame as long as the longest stay ends the wait without a scene.
  game.Frames(1, LingeringInitializationScreen::LongestStay);
  EXPECT_TRUE(Scenes::FindAll<InitializationScreen>().empty()) << "although no scene came";
}

TEST(StartUp, AModuleWithoutSettingsHasTheDefaultOnesAndCanBeDisabled) {
  GameRun game;
  const auto module = MakeAsset<ScreenInitializer>();
  // The first call makes the default settings and the module keeps them, so this change still
  // holds when Initialize asks.
  module->Settings().SetEnabled(false);
  module->Initialize();
  EXPECT_FALSE(module->IsInitialized());
  module->Settings().SetEnabled(true);
  // A failure is not final for the module itself: once enabled, it can be initialized again.
  module->Initialize();
  EXPECT_TRUE(module->IsInitialized());
}
