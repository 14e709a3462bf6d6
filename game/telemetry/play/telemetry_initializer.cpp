// Begins to count how the game is played: there is nothing to count yet.
#include "game/core/startup/initializer.h"
#include "object/type.h"

class TelemetryInitializer : public ScriptableInitializer {
 public:
  void Initialize() override { OnSuccess(); }
};

TYPE(TelemetryInitializer, "Vantor.VIX.Telemetry.TelemetryInitializer") { type.Base<ScriptableInitializer>(); }
