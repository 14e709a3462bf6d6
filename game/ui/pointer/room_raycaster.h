#pragma once
// RoomRaycaster: a PhysicsRaycaster for rooms that stand side by side. A finger on the wall between them meets nothing
// that stands behind it.
//
//   "RoomRaycaster": { "Layers": ["Touchable"] }
#include "physics/physics_raycaster.h"

class RoomRaycaster : public PhysicsRaycaster {
  DESCRIBED;

 public:
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;
};

// How far a finger reaches along that ray: to the first wall between two rooms.
float ReachInRoom(const Ray& ray);
