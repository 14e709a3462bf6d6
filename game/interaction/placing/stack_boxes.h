#pragma once
// The boxes of a thing and of all that is stacked on it: for whoever asks whether they fit somewhere.
#include <vector>

#include "object/maths.h"
#include "scene/scene_object.h"

class Collider;

std::vector<Ref<Collider>> CollidersInStack(const SceneObject& thing);  // on the things themselves, not on their parts
std::vector<Ref<Collider>> SolidsInStack(const SceneObject& thing);     // and on its parts: a lid, apples in a crate
Bounds BoundsOf(const std::vector<Ref<Collider>>& colliders);           // around all of them
Bounds WholeOf(const SceneObject& thing);  // and around all that is seen of it: a pan's handle
