// The module of small movements: they run by themselves, and hold while the game is paused.
#include "animation/tween.h"
#include "game/core/startup/module_initializer.h"
#include "game/core/time/pause_manager.h"
#include "object/type.h"

class TweenInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(TweenInitializer, "Vantor.Game.Tweening.TweenInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
const StartHook s_pause("Tween pause handler", StartHook::BeforeFirstScene, [] {
  static Object handler;
  PauseManager::Paused.Add(&handler, [] { Tweens::PauseAll(); });
  PauseManager::Resumed.Add(&handler, [] { Tweens::ResumeAll(); });
});
}  // namespace
