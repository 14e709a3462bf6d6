// Begins to count how the game is played. After the loading screens, and before all who hear of them.
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/loading_time_service.h"
#include "game/telemetry/play/playtime_telemetry.h"
#include "object/type.h"
#include "scene/scenes.h"

class TelemetryInitializer : public ScriptableInitializer {
 public:
  void Initialize() override {
    CoreServices::Own<CustomUserPropertyService>(std::make_unique<CustomUserPropertyService>());
    CoreServices::Own<LoadingTimeService>(std::make_unique<LoadingTimeService>());
    SceneObject& object = SceneObject::Create("Telemetry");
    object.AddComponent<PlaytimeTelemetry>();
    Scenes::KeepAcrossLoads(object);
    OnSuccess();
  }
};

TYPE(TelemetryInitializer, "Vantor.VIX.Telemetry.TelemetryInitializer") { type.Base<ScriptableInitializer>(); }
