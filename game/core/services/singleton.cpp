/*
 * Finds or creates the scene object for a singleton and brings the path of an asset singleton into
 * shape.
 */
#include "game/core/services/singleton.h"

#include "object/log.h"
#include "scene/scenes.h"

SceneObject& SingletonComponent<>::FindOrMakeObject(std::string_view name) {
  const Ref<SceneObject> known = Scenes::FindActive(name);
  return known ? *known : SceneObject::Create(std::string(name));
}

void SingletonComponent<>::KeepAcrossLoads(SceneObject& object) {
  if (!object.Parent()) Scenes::KeepAcrossLoads(object);
}

ResourcePathAttribute::ResourcePathAttribute(std::string_view path) {
  if (path.empty()) {
    Log::Error("Invalid path (empty/null).");
  } else {
    // Turns "/Test/Rules" into "Test/Rules"; front() needs the check for empty above.
    Path = path.substr(path.front() == '/' ? 1 : 0);
  }
}
