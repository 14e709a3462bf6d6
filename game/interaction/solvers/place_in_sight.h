#pragma once
#include <optional>

#include "game/interaction/solvers/solver.h"

// Where a new thing is seen best that no finger has put anywhere: near `start`, on the floor, a table or a shelf,
// beside what stands there, neither in a cupboard nor behind a tray. Furniture stays on the floor, and so do dolls, as
// long as there is room: else they sit down or dance. Toys make way if they must. A narrow picture shows less than half
// of the room: rather than behind a friend a doll comes to stand beside it, and whoever brings her turns the view
// there. None: the room is full.
std::optional<RestingPlace> FindPlaceInSight(const SceneObject& thing, Vec3 start);
