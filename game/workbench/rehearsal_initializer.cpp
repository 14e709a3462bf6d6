#include "game/workbench/rehearsal_initializer.h"

#include "game/core/time/delay_call.h"
#include "object/type.h"

TYPE(RehearsalInitializer, "Vantor.Initialization.RehearsalInitializer") {
  type.Base<ModuleInitializer<>>();
  type.Field("IsEnabled", &RehearsalInitializer::_isEnabled);
  type.Field("FramesUntilReport", &RehearsalInitializer::_framesUntilReport);
}

void RehearsalInitializer::InitializeModule() {
  if (_framesUntilReport-- <= 0) return OnSuccess();
  DelayCall::ByOneFrame(this, &RehearsalInitializer::InitializeModule);
}
