#pragma once
// In a house that is in use a cupboard may have other boards since it was left, and a drawer another floor: what stood
// there comes along.
#include "scene/scene_object.h"

// When a thing appears. False: there is no room for it on its board any more.
bool StandsOnItsBoard(SceneObject& thing);
