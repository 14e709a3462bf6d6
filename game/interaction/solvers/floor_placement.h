#pragma once
// FloorPlacement: finds a place nearby for what could not be put down where it was let go. It asks the thing's own
// solvers, here first, then at one place of the room after another, the nearest first, but never through a wall. What
// is let go in the picture stays in it. What finds no place goes back, or falls onto whatever lies below it; something
// new has none then, and whoever brought it takes it back.
#include "game/core/house_layers.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/solvers/solver.h"

class FloorPlacement : public IPlacementHandler {
  DESCRIBED;

 public:
  bool FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers, double patience) override;

 private:
  struct Search {
    SceneObject& Root;
    std::span<IPlacementSolver* const> Solvers;
    Vec3 Start;
    PlacingRules Rules;
    Sight Seen;
    double GivesUpAt;  // real time
    bool IsInPicture;  // where it starts; then so must all places be
    bool IsOver() const;
  };
  bool TryHere(const Search& search, Vec3 place) const;
  bool TryOldPlace(const Search& search) const;
  bool SearchAmongToys(Search& search) const;
  bool SearchAtFront(Search& search) const;
  bool SearchNearest(Search& search, float farthest = Unlimited) const;
  static Vec3 FromAbove(const Search& search, Vec3 place);
  static bool IsReachable(const Search& search, Vec3 place);
  Vec3 AwayFromDoll(const Search& search, Vec3 from, const Bounds& doll) const;
  void FallOntoPile(const Search& search, Vec3 from) const;

  LayerMask _placementLayerMask = HouseLayers::UnderFinger;
  bool _sidesFirst = false;  // rather left or right of what is in the way than before it
};
