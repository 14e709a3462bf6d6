#include "game/scene/registry/scene_object_tracking.h"

#include "game/core/services/core_services.h"
#include "object/type.h"

void SceneObjectTrackingServiceInitializer::Initialize() {
  CoreServices::Own<ISceneObjectTrackingService>(std::make_unique<SceneObjectTrackingService>());
  OnSuccess();
}

TYPE(SceneObjectTrackingServiceInitializer, "Vantor.Game.Tracking.SceneObjectTrackingServiceInitializer") {
  type.Base<ScriptableInitializer>();
}
