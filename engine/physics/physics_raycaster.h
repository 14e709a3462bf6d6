#pragma once
// PhysicsRaycaster: fingers meet the colliders that a camera sees. It stands beside its camera:
//
//   camera.OwnObject().AddComponent<PhysicsRaycaster>().Layers = LayerMask::Of(7);
//
// Whatever a canvas shows is in front of everything that it finds.
#include "input/event_system.h"
#include "physics/physics.h"

class PhysicsRaycaster : public Raycaster {
  DESCRIBED;

 public:
  Ref<Camera> Eye;  // none: the camera beside it, else the main camera
  LayerMask Layers = LayerMask::AllBut(2);
  Triggers OnTriggers = Triggers::Find;
  int MaxRayIntersections = 1;  // that it finds in any case, the nearest ones; there is room for 32

  Ref<Camera> EventCamera() const override;
  bool CanSee() const override;
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;

 private:
  std::vector<RayHit> _found;  // kept between rays
};
