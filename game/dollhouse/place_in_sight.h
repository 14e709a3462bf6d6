#pragma once
#include "object/maths.h"

class SceneObject;

// Where a new thing is seen best that no finger has put anywhere: near `start`, on the floor, a table or a shelf,
// beside what stands there, neither in a cupboard nor behind a tray. Dolls and furniture stay on the floor. The thing
// is moved meanwhile.
Vec3 FindPlaceInSight(SceneObject& thing, Vec3 start);
