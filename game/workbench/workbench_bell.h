#pragma once
// For the workbench: shows by things in the room that the device answers. Ringing asks a question of the system's own,
// and the lights wired to its events follow the network and the back key.
#include "object/event.h"
#include "scene/component.h"

class WorkbenchBell : public Component {
  DESCRIBED;

 public:
  Event<> NetworkCame, NetworkLeft, BackReleased, Answered;
  void Ring();

 protected:
  void OnStart() override;

 private:
  void OnReachabilityChanged(bool isReachable);
  int _answer = -1;  // the number of the button that was pressed last
};
