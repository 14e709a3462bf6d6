#pragma once
#include <vector>

#include "object/maths.h"
#include "object/object.h"

class SceneObject;

// Where a new thing is seen best that no finger has put anywhere: near `start`, on the floor, a table or a shelf,
// beside what stands there, neither in a cupboard nor behind a tray. Furniture stays on the floor, and so do dolls, as
// long as there is room: else they sit down. The thing is moved meanwhile.
Vec3 FindPlaceInSight(SceneObject& thing, Vec3 start);

// The small things that lie where a new one is about to stand: they must make way.
std::vector<Ref<SceneObject>> ToysUnder(const SceneObject& newcomer);
