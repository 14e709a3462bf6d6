#pragma once
// FloorPlacement: finds a place nearby for what could not be put down where it was let go. It asks the thing's own
// solvers, here first, then at one place of the room after another, the nearest first, but never through a wall. What
// is let go in the picture stays in it. What finds no place goes back, or falls onto whatever lies below it; something
// new has none then, and whoever brought it takes it back.
#include "game/core/house_layers.h"
#include "game/interaction/solvers/solver.h"

class FloorPlacement : public IPlacementHandler {
  DESCRIBED;

 public:
  std::optional<RestingPlace> FindRest(const LetGo& thing) const override;
  bool FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers) override;

 private:
  class Search;
  LayerMask _placementLayerMask = HouseLayers::UnderFinger;
  bool _sidesFirst = false;  // rather left or right of what is in the way than before it
};

// In a place that was found for it. False: that has been taken since, as a hook may be.
bool PutDownAt(SceneObject& thing, const RestingPlace& place);
