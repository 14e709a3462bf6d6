#pragma once
// Copies of objects.
#include <optional>

#include "scene/scene_object.h"

struct Placement {
  Ref<SceneObject> Parent;       // none: a root of the active scene
  Keep Pose = Keep::Local;       // which pose of the source the copy has
  std::optional<Vec3> Position;  // in the world, instead of that
  std::optional<Quat> Rotation;
};

// A copy of a live object or a template, with everything below it: described fields are taken over, all else is as
// constructed. References inside the tree point into the copy. It wakes inside the call, unless the source is switched
// off. Its name is the source's.
SceneObject& Copy(const SceneObject& source, const Placement& placement = {});
