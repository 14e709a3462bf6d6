#pragma once
#include "object/maths.h"
#include "scene/scene_object.h"

// Where a thing is to appear: in the world, whatever its parent.
struct SpawnSettings {
  Ref<SceneObject> Parent;
  Vec3 Position;
  Quat Rotation;

  static SpawnSettings FromTransform(const SceneObject& object) {
    return {object.Parent(), object.Position(), object.Rotation()};
  }
};
