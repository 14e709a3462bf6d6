// Lets testers open another floor in the place of one: there is none yet.
#include "game/core/startup/initializer.h"
#include "object/type.h"

class AlternateStagesInitializer : public ScriptableInitializer {
 public:
  void Initialize() override { OnSuccess(); }
};

TYPE(AlternateStagesInitializer, "Vantor.VIX.Debugging.AlternateStagesInitializer") {
  type.Base<ScriptableInitializer>();
}
