#include "assets/asset_ref.h"
#include "assets/scene_source.h"
#include "game/core/startup/scriptable_action.h"
#include "object/described.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

// Opens a scene in place of all others. The last picture stays on the screen until that scene stands.
//
//   { "type": "OpenSceneAction", "Scene": "scenes/Kitchen" }
class OpenSceneAction : public ScriptableAction {
  DESCRIBED;

 public:
  void Invoke() override;

 private:
  AssetRef<SceneSource> _scene;
};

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
