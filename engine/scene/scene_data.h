#pragma once
#include "scene/scenes.h"

// What a Scene names.
struct SceneData {
  std::string Name;
  int32_t Id = 0;
  int BuildIndex = -1;
  bool IsLoaded = false;
  std::vector<std::unique_ptr<SceneObject>> Roots;

  Scene Value() const { return Scene(Id); }
  static SceneData* Find(Scene scene);
  static SceneData& Active();
};
