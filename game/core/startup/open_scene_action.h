#pragma once
// Opens a scene in place of all others. The last picture stays on the screen until that scene stands.
//
//   { "type": "OpenSceneAction", "Scene": "scenes/Kitchen" }
#include "assets/asset_ref.h"
#include "game/core/startup/scriptable_action.h"
#include "object/described.h"

class SceneSource;

class OpenSceneAction : public ScriptableAction {
  DESCRIBED;

 public:
  void Invoke() override;

 private:
  AssetRef<SceneSource> _scene;
};
