/*
 * Begins the listed initializers one after another in a single call, with one shared listener for
 * their reports. An error in one that does not halt is logged and the list goes on; a halting one
 * throws out of InitializeGame, so those behind it are not begun.
 */
#include "game/core/startup/game_initializer.h"

#include "object/log.h"
#include "object/type.h"

TYPE(Vantor::VIX::Initialization::GameInitializer, "Vantor.VIX.Initialization.GameInitializer") {
  using Vantor::VIX::Initialization::GameInitializer;
  type.Base<ScriptableInitializer>();
  type.Field("BackgroundLoadingPriority", &GameInitializer::_backgroundLoadingPriority);
  type.Field("ScriptableInitializers", &GameInitializer::_scriptableInitializers);
}

namespace Vantor::VIX::Initialization {
namespace {
// Hears of all of them, whenever they report.
struct Reports : Object {
  void Listen(ScriptableInitializer& initializer) {
    initializer.Failed.Add(this, &Reports::OnFailed);
    initializer.Succeeded.Add(this, &Reports::OnSucceeded);
  }
  void OnSucceeded(Ref<ScriptableInitializer> initializer) {
    initializer->Failed.Remove(this, &Reports::OnFailed);
    initializer->Succeeded.Remove(this, &Reports::OnSucceeded);
  }
  // The error goes to whoever reported; within Initialize it ends the start.
  void OnFailed(Ref<ScriptableInitializer> initializer) {
    // Stops listening first, since the throw below would skip it.
    OnSucceeded(initializer);
    const std::string message = initializer->Name() + " failed to initialize.";
    if (initializer->HaltOnFailure()) throw ApplicationError(message);
    Log::Error(message, initializer);
  }
};
// Stands outside InitializeGame because a report may come after that call has returned.
Reports s_reports;

void Start(ScriptableInitializer& initializer) {
  s_reports.Listen(initializer);
  try {
    initializer.Initialize();
  } catch (...) {
    if (initializer.HaltOnFailure()) throw;
    Log::Exception(std::current_exception(), initializer);
    // An initializer that throws has not necessarily sent Failed, so its failure is handled here
    // as if it had: the log gets the error itself, then the line with its name.
    s_reports.OnFailed(initializer);
  }
}
}  // namespace

void GameInitializer::InitializeGame() {
  Assets::SetBackgroundPriority(_backgroundLoadingPriority);
  for (const Handle<ScriptableInitializer>& initializer : _scriptableInitializers) {
    if (initializer) {
      Start(*initializer);
    } else {
      Log::Warning("Null entry in GameInitializer's ScriptableInitializers' array", this);
    }
  }
}
}  // namespace Vantor::VIX::Initialization
