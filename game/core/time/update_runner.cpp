/*
 * Keeps one component alive to pass its frame updates on to static events. It is made before the
 * first scene, and a session reset drops the handlers.
 */
#include "game/core/time/update_runner.h"

#include "loop/session.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(UpdateRunner, "Vantor.Utilities.UpdateRunner") { type.Base<Component>(); }

namespace {
constexpr int HiddenInHierarchy = 1;
Ref<UpdateRunner> s_instance;

const StartHook s_start("Update runner", StartHook::BeforeFirstScene, [] { UpdateRunner::Instance(); });
const SessionReset s_updateRunnerReset([] {
  UpdateRunner::UpdateCallback.Clear();
  UpdateRunner::LateUpdateCallback.Clear();
});
}  // namespace

UpdateRunner& UpdateRunner::Instance() {
  if (s_instance) return *s_instance;
  // Inactive objects are searched too, so that a runner which is switched off is found again and
  // no second one calls the handlers twice.
  const auto known = Scenes::FindAll<UpdateRunner>(Inactive::Include);
  if (!known.empty()) return *(s_instance = known.front());
  SceneObject& object = SceneObject::Create("Update Runner");
  s_instance = object.AddComponent<UpdateRunner>();
  object.SetHideFlags(HiddenInHierarchy);
  Scenes::KeepAcrossLoads(object);
  return *s_instance;
}
