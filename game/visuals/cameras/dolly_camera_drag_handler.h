#pragma once
// DollyCameraDragHandler: a finger that is drawn over the floor pulls the view along the rooms. Let go in full swing,
// the view runs on with the finger's last speed and comes softly to rest, the sooner the nearer it is to the end of the
// house. The next finger that goes down, wherever that is, stops it. Things that take taps, but are not dragged, pass
// their drags on to it:
//
//   "RegisteredSceneObjectEventForwarder": { "ReceiverKeys": ["StageVirtualCamera"],
//                                            "EventMask": ["Pressed", "DragStarted", "DragMoved", "DragEnded"] }
#include <optional>

#include "game/visuals/cameras/camera_controls.h"
#include "input/roles.h"

class TrackedDolly;
class VirtualCamera;

class DollyCameraDragHandler : public Component, public IPointerDown, public IBeginDrag, public IDrag, public IEndDrag {
  DESCRIBED;

 public:
  void OnPointerDown(const PointerPtr& event) override { _currentPointerId = event->Id; }
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDisabled() override { _run.reset(); }

 private:
  struct Run {
    float From, Way, Seconds;  // metres along the path
    double Began;              // fingers that went down later stop it
    float At;                  // where it has brought the view
    float Passed = 0;
  };
  float WayOf(const PointerEvent& event, Vec2 from, Vec2 to) const;
  void Measure(float pulled, float seconds);
  void RunOn(TrackedDolly& dolly, float seconds);

  Handle<CameraControls> _cameraControls;
  Ref<VirtualCamera> _virtualCamera;
  bool _isInverted = true;     // the rooms come along with the finger
  int _currentPointerId = -1;  // of several fingers the last one counts
  bool _isPulling = false;
  float _pulled = 0;  // in this frame
  float _behind = 0;  // the way before the drag began, which is made up softly
  float _speed = 0;   // of the last moments under the finger
  float _pulledFor = 0;
  float _swing = 0;  // with which the view runs on if the finger lifts now
  std::optional<Run> _run;
};
