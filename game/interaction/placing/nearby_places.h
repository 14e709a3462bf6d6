#pragma once
// NearbyPlaces: where in its room a thing could come down, the nearest to the hand first: on the floor from wall to
// wall, on each top, and on each free seat for a doll. Boxes only sort out what is plainly full. Whoever takes one of
// them asks the thing's solvers, which know the real shapes, and what can be seen.
#include <vector>

#include "scene/scene_object.h"

struct PlaceWish {
  const SceneObject& Thing;
  Vec3 Hand;            // that held its pivot
  bool IsLetGo = true;  // else it has only appeared
  enum { Anywhere, OnFloor, OnSeats } Where = Anywhere;
  bool SidesFirst = false;      // rather left or right of the hand than before it
  bool MovesToys = false;       // small things make way
  float SitsAbove = Unlimited;  // on a higher top a doll comes to the front edge: few places there differ
};

struct NearbyPlace {
  static constexpr float Close = 0.25f;  // nearer to the hand than that, boxes sort out nothing
  Vec3 Pivot;
  float Way;       // in metres, and more for another top than the one below the hand
  bool IsSpecial;  // close, a seat, or all of it lies on its top: it may do though those around it do not
  bool IsSeat = false;
};

std::vector<NearbyPlace> NearbyPlaces(const PlaceWish& wish, float farthest = Unlimited);
