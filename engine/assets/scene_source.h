#pragma once
#include "assets/asset_format.h"
#include "authored/node.h"
#include "scene/scene_object.h"

// The data of a scene, with all assets that its objects need. Each load builds new objects from it.
class SceneSource : public Asset {
 public:
  std::vector<std::unique_ptr<SceneObject>> Build() const;

  std::string Path;
  std::shared_ptr<const Node> Data;
  HeldAssets Held;
};
