#pragma once
// Raycasters that find one fixed object where a finger meets nothing else, so that drags and drops on empty places have
// somebody who hears them. They stand beside their camera, or name it.
#include <optional>

#include "game/core/house_layers.h"
#include "physics/physics_raycaster.h"

class ReceiverRaycaster : public Raycaster {
  DESCRIBED;

 public:
  Ref<Camera> Eye;                 // none: the camera beside it, else the main camera
  Ref<SceneObject> EventReceiver;  // what fingers find; in data its own object unless another is named

  Ref<Camera> EventCamera() const override;
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;

 protected:
  struct Found {
    Vec3 Point, Normal;
    float Distance;
  };
  void Author(class Authoring& authoring);
  virtual std::optional<Found> Find(const Camera& camera, const Ray& ray) const = 0;
  int _sortLayer = 0, _sortOrder = std::numeric_limits<int>::min();
};

// At the far end of the view, where the ray meets no collider on its way.
class FarClipPlaneRaycaster : public ReceiverRaycaster {
  DESCRIBED;

 protected:
  std::optional<Found> Find(const Camera& camera, const Ray& ray) const override;

 private:
  LayerMask _layers = LayerMask::AllBut(HouseLayers::IgnoredByRays);
  Triggers _onTriggers = Triggers::Find;
};

// On the floor: the nearest point of a terrain to where the ray meets the ground.
class NavMeshRaycaster : public ReceiverRaycaster {
  DESCRIBED;

 public:
  NavMeshRaycaster() { _sortOrder = std::numeric_limits<int>::min() + 1; }  // in front of colliders

 protected:
  std::optional<Found> Find(const Camera& camera, const Ray& ray) const override;

 private:
  float _sampleDistance = 1;  // metres
};
