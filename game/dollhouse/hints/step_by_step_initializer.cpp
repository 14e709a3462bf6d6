// Begins what leads a child through something step by step: there is nothing yet.
#include "game/core/startup/initializer.h"
#include "object/type.h"

class StepByStepInitializer : public ScriptableInitializer {
 public:
  void Initialize() override { OnSuccess(); }
};

TYPE(StepByStepInitializer, "Vantor.VIX.Hints.StepByStepInitializer") { type.Base<ScriptableInitializer>(); }
