#pragma once
// Objects, components and fields as text.
#include <string>
#include <vector>

#include "scene/scene_object.h"

void PrintTree(Ref<SceneObject> top);  // none: all open scenes

// "BoxCollider.Size" -> 1, 0.5, 1. Throws PlayFailure when there is no such field.
std::vector<std::string> FieldTexts(const SceneObject& object, const std::string& field);
