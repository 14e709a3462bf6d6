/*
 * Carries the game from its first scene to its first place. On waking, the starter copies its
 * module list into a queue; updates then begin one entry each, wait for the current module and for
 * open messages, and at last start the packaged game initializer. Reports may come inside
 * Initialize or frames later, so listeners are added before it is called. The game's success hides
 * the screen and invokes the listed actions.
 */
#include "game/core/startup/app_initializer.h"

#include <algorithm>

#include "assets/assets.h"
#include "data/preferences.h"
#include "device/app.h"
#include "device/host.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(ScriptableAction, "Vantor.Initialization.ScriptableAction") { type.Base<Asset>(); }
TYPE(AppInitializer, "Vantor.Initialization.AppInitializer") {
  type.Base<Component>();
  type.Field("ModuleInitializers", &AppInitializer::_moduleInitializers);
  type.Field("PostInitializationActions", &AppInitializer::_postInitializationActions);
  type.Method("Quit", &AppInitializer::QuitNow);
}

namespace {
constexpr const char* GameInitializerPath = "Initialization/GameInitializer";
constexpr const char* PreloadScene = "Preload";  // opens scene 0 when all that the game needs is there
Ref<InitializationScreen> s_initializationScreen;

// What was started stays loaded when the first scene is long gone: it may report late, or listen for the whole run.
std::vector<Handle<ScriptableInitializer>> s_started;
const SessionReset s_appInitializerReset([] { s_started.clear(); });
}  // namespace

// Even an empty list gives a queue, so a start without modules goes on to the game at its first
// update.
void AppInitializer::OnWake() { _queuedInitializers.emplace(_moduleInitializers.begin(), _moduleInitializers.end()); }

void AppInitializer::OnUpdate() {
  if (!_queuedInitializers) return;
  // While modules are left this begins the next, even if the one before has not reported. With
  // none left, StartNextModule returns at once and the start waits until _currentInitializer is
  // emptied.
  if (_currentInitializer || !_queuedInitializers->empty()) return StartNextModule();
  if (std::ranges::any_of(s_started, [](const auto& started) { return started->IsAsking(); })) return;
  // Emptied before StartGame, so later updates return at the top and the game is not started
  // twice, even if it fails.
  _queuedInitializers.reset();
  StartGame();
}

void AppInitializer::StartNextModule() {
  if (_queuedInitializers->empty()) return;
  const Handle<ModuleInitializer<>> module = _queuedInitializers->front();
  _queuedInitializers->pop_front();
  // Set before Initialize: a module that reports inside it clears this, and setting it afterwards
  // would leave the start waiting. A null entry just uses up its frame.
  _currentInitializer = module;
  if (!module) return;
  s_started.emplace_back(module);
  module->Failed.Add(this, &AppInitializer::OnModuleFailed);
  module->Succeeded.Add(this, &AppInitializer::OnModuleSucceeded);
  module->Initialize();
}

// A halting failure leaves _currentInitializer set, which holds the start once the queue is empty,
// until another module's report clears it.
void AppInitializer::OnModuleFailed(Ref<ScriptableInitializer> initializer) {
  if (!initializer->HaltOnFailure()) _currentInitializer = nullptr;
}

void AppInitializer::StartGame() {
  try {
    if (const Handle<GameInitializer> game = Packaged::Find<GameInitializer>(GameInitializerPath)) {
      s_started.emplace_back(game);
      game->Succeeded.Add(this, &AppInitializer::OnGameSucceeded);
      game->Initialize();
    } else {
      Log::Warning("Missing GameInitializer (\"Resources/" + std::string(GameInitializerPath) + "\").");
      OnGameSucceeded();
    }
  } catch (...) {
    Log::Exception(std::current_exception(), this);
  }
}

void AppInitializer::OnGameSucceeded() {
  if (s_initializationScreen) s_initializationScreen->Hide();
  for (size_t i = 0; i < _postInitializationActions.size(); ++i)
    if (const Handle<ScriptableAction> action = _postInitializationActions[i]) action->Invoke();
}

void AppInitializer::Show(const Template& initializationScreen) {
  const Ref<InitializationScreen> screen =
      Copy(initializationScreen.Root()).GetBelow<InitializationScreen>(Inactive::Include);
  if (!screen) throw ArgumentError("initializationScreen", "The template has no InitializationScreen");
  s_initializationScreen = screen;
  // Hidden goes out from within the screen's own call, so its object is destroyed later, not on
  // the spot.
  screen->Hidden.Add(screen.Get(), [](Ref<InitializationScreen> hidden) {
    if (hidden) DestroyLater(Ref<SceneObject>(hidden->OwnObject()));
  });
  screen->Show();
}

bool AppInitializer::IsStarting() {
  return s_initializationScreen || std::ranges::any_of(Scenes::FindAll<AppInitializer>(), [](auto& starter) {
           return starter->_queuedInitializers.has_value();
         });
}

void AppInitializer::Quit() { App::Quit(); }

namespace InitializationSceneLoader {
bool IsEnabled() { return Preferences::Get(IsEnabledKey, 1) == 1; }
void SetEnabled(bool enabled) { Preferences::Set(IsEnabledKey, enabled ? 1 : 0); }

std::string FirstScene() { return Host::Current().Settings.Get("start_scene", PreloadScene); }

void OpenFirstScene() {
  Scenes::LoadNow(FirstScene(), SceneMode::Replace);
  StartHook::Run(StartHook::BeforeFirstScene);
  FrameLoop::RunFrame(0);
  StartHook::Run(StartHook::AfterFirstScene);
}

namespace {
// Runs after the first scene was asked for and before its objects stand.
const StartHook s_hook("Initialization scene", StartHook::BeforeFirstScene, [] {
  // "Preload" opens scene 0 itself and OwnScene is scene 0, so adding it there would open it
  // twice. With start_scene "Kitchen" it is added beside that scene.
  if (IsEnabled() && FirstScene() != PreloadScene && FirstScene() != OwnScene) Scenes::LoadNow(0, SceneMode::Add);
});
}  // namespace
}  // namespace InitializationSceneLoader
