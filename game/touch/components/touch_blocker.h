#pragma once
// TouchBlocker: whoever lies behind its collider, or has a lower priority there, gets no finger.
#include <memory>

#include "game/touch/components/touch_component.h"

class TouchBlocker : public Component {
  DESCRIBED;

 public:
  TouchPriority Priority = TouchPriority::Interface6;
  BlockingComponent* Blocking() const { return _blockingComponent.get(); }  // from its start on

 protected:
  void OnStart() override;

 private:
  std::unique_ptr<BlockingComponent> _blockingComponent;
};
