/*
 * Copies templates into objects and keeps objects across scene loads. Null entries are skipped, so
 * a list of copies can be shorter than its targets and the indexes need not match.
 */
#include "game/core/startup/initializer_utility.h"

#include "scene/scenes.h"

namespace InitializerUtility {
std::vector<Ref<SceneObject>> Instantiate(const std::vector<Handle<Template>>& targets) {
  std::vector<Ref<SceneObject>> copies;
  for (const Handle<Template>& target : targets)
    if (target) copies.emplace_back(Copy(target->Root()));
  return copies;
}

void KeepAcrossSceneLoads(const std::vector<Ref<SceneObject>>& targets) {
  for (const Ref<SceneObject>& target : targets)
    if (target) Scenes::KeepAcrossLoads(*target);
}
}  // namespace InitializerUtility
