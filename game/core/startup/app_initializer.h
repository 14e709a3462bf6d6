#pragma once
// AppInitializer: starts the game. Stands in the first scene, and begins one module a frame; once they have reported,
// the game itself; then it hides the start screen and runs the actions that open the first place.
#include <deque>
#include <optional>
#include <vector>

#include "game/core/startup/initialization_screen.h"
#include "game/core/startup/scriptable_action.h"

class AppInitializer : public Component {
  DESCRIBED;

 public:
  static void Show(const Template& initializationScreen);  // a copy of it
  static bool IsStarting();                                // also as long as the start screen still stands
  static void Quit();                                      // the whole program; for data

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void StartNextModule();
  void StartGame();
  void OnModuleSucceeded() { _currentInitializer = nullptr; }
  void OnModuleFailed(Ref<ScriptableInitializer> initializer);
  void OnGameSucceeded();
  void QuitNow() { Quit(); }

  std::vector<Handle<ModuleInitializer<>>> _moduleInitializers;
  std::vector<Handle<ScriptableAction>> _postInitializationActions;
  Handle<ModuleInitializer<>> _currentInitializer;                             // started last and not yet done
  std::optional<std::deque<Handle<ModuleInitializer<>>>> _queuedInitializers;  // none before it wakes, and at the end
};

// Makes sure that scene 0, with the AppInitializer, is open, whichever scene the game starts with. Normally that is
// "Preload", which opens it by itself.
namespace InitializationSceneLoader {
constexpr const char* OwnScene = "Initialization";  // scene 0
std::string FirstScene();                           // the build setting "start_scene"
void OpenFirstScene();                              // as every start of the game does
constexpr const char* IsEnabledKey = "Initialization.SceneLoader.IsEnabled";
bool IsEnabled();
void SetEnabled(bool enabled);
}  // namespace InitializationSceneLoader
