// WindowBehaviour: something comes in at a window the first time it is opened in a visit.
//
//   "WindowBehaviour": { "VfxHolder": "Night", "ParticleAsset": "props/attic_window/Fireflies" }
//   "wire": [{ "on": "Container.Opened", "call": "WindowBehaviour.WindowOpen" }]
#include "game/props/locker_behaviour.h"
#include "object/type.h"

class WindowBehaviour : public LockerBehaviour {
  DESCRIBED;

 public:
  void WindowOpen() {
    if (_hasStarted) DoorOpen();
  }

 protected:
  void OnStart() override { _hasStarted = true; }

 private:
  bool _hasStarted = false;  // one that is found open does not count
};
TYPE(WindowBehaviour, "Vantor.VIX.Content.Window.WindowBehaviour") {
  type.Base<LockerBehaviour>();
  type.Method("WindowOpen", &WindowBehaviour::WindowOpen);
}
