#pragma once
// Keeps quiet while the scene is still being set up.
#include "object/event.h"
#include "scene/component.h"

class GameplayOnlyEvent : public Component {
  DESCRIBED;

 public:
  Event<> EventTriggeredAfterStart;
  void TriggerEvent();

 protected:
  void OnStart() override { _didStart = true; }

 private:
  bool _didStart = false;
};
