#pragma once
// DollyCameraFollowHandler: while a finger holds something near an edge of the screen, the view glides that way. Things
// that are dragged pass their drags on to it (EventForwarder).
#include "game/visuals/cameras/camera_controls.h"
#include "input/roles.h"

class VirtualCamera;

class DollyCameraFollowHandler : public Component, public IDrag, public IEndDrag {
  DESCRIBED;

 public:
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;

 protected:
  void OnWake() override;
  void OnPhysicsStep() override;

 private:
  float RatioToEdge(float x) const;  // 0 in the dead zone; above it, up to 1 at the edge
  bool IsInInvalidZone(const PointerEvent& event) const;

  Handle<CameraControls> _cameraControls;
  Ref<VirtualCamera> _virtualCamera;
  PointerPtr _currentPointerEvent;  // that the view follows
};
