#pragma once
// How large something looks, for what is worked out while assets are compiled: colliders, blobs of shadow.
#include <optional>

#include "object/maths.h"

class SceneObject;

// The box around the meshes of an object and of all that is switched on below it, in its own space. None without any.
// It reads their vertices, which in the game most meshes have left to the device.
std::optional<Bounds> MeasureMeshes(const SceneObject& object);
