#pragma once
// DollyCameraDragHandler: a finger that is drawn over the floor pulls the view along the rooms. Things that take taps,
// but are not dragged, pass their drags on to it:
//
//   "RegisteredSceneObjectEventForwarder": { "ReceiverKeys": ["StageVirtualCamera"],
//                                            "EventMask": ["Pressed", "DragStarted", "DragMoved", "DragEnded"] }
#include "game/visuals/cameras/camera_controls.h"
#include "input/roles.h"

class VirtualCamera;

class DollyCameraDragHandler : public Component, public IPointerDown, public IBeginDrag, public IDrag {
  DESCRIBED;

 public:
  void OnPointerDown(const PointerPtr& event) override { _currentPointerId = event->Id; }
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;

 protected:
  void OnWake() override;

 private:
  Handle<CameraControls> _cameraControls;
  Ref<VirtualCamera> _virtualCamera;
  bool _isInverted = true;     // the rooms come along with the finger
  int _currentPointerId = -1;  // of several fingers the last one counts
};
