#include "game/core/startup/open_scene_action.h"

#include "assets/scene_source.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(OpenSceneAction, "Vantor.Initialization.OpenSceneAction") {
  type.Base<ScriptableAction>();
  type.Field("Scene", &OpenSceneAction::_scene);
}

void OpenSceneAction::Invoke() {
  if (!_scene) return Log::Warning("OpenSceneAction: no scene to open", this);
  const Request<Scene> load = Scenes::Load(*_scene.Text(), SceneMode::Replace);
  load.Completed().Add(this, [](const Request<>& ended) {
    if (ended.State() == RequestState::Failed) Log::Exception(ended.Error());
  });
}
