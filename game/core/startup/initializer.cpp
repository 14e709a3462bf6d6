/*
 * Keeps an initializer's state and sends its reports. The flag changes before the event goes out,
 * so a listener that asks for it gets the new value.
 */
#include "game/core/startup/initializer.h"

#include "object/type.h"

TYPE(ScriptableInitializer, "Vantor.Initialization.ScriptableInitializer") {
  type.Base<Asset>();
  type.Field("HaltOnFailure", &ScriptableInitializer::_haltOnFailure);
}

void ScriptableInitializer::Forget() {
  _isInitialized = false;
  Succeeded.Clear();
  Failed.Clear();
}

void ScriptableInitializer::OnFailure() {
  _isInitialized = false;
  Failed(this);
}

void ScriptableInitializer::OnSuccess() {
  _isInitialized = true;
  Succeeded(this);
}

void GameInitializer::Initialize() {
  try {
    InitializeGame();
    OnSuccess();
  } catch (...) {
    OnFailure();
    // Listeners hear of the failure first, then the caller gets the error. One thrown by a
    // listener of Succeeded takes this way too.
    throw;
  }
}
