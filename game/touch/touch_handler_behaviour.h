#pragma once
// TouchHandlerBehaviour: touches on its object's collider become events, for code and for wiring in data:
//
//   "TouchHandlerBehaviour": { "Handler": { "Priority": "High", "SwallowsTouches": true } },
//   "wire": [{ "on": "TouchHandlerBehaviour.TouchStarted", "call": "AudioPlayer.PlayRandom" }]
#include <functional>

#include "game/touch/touch_handler.h"
#include "object/event.h"
#include "scene/component.h"

class TouchHandlerBehaviour : public Component, public ITouchHandler {
  DESCRIBED;

 public:
  using TouchedEvent = ::Event<Ref<TouchHandlerBehaviour>, const TouchEvent&>;
  TouchedEvent TouchStarted, TouchMoved, TouchEnded, TouchCancelled;
  std::function<bool(const TouchEvent&)> Filter;  // false: the finger goes on to what lies behind

  Ref<SceneObject> Owner() const override { return OwnObject(); }
  bool FingerBegin(const TouchEvent& event) override;
  void FingerMove(const TouchEvent& event) override { TouchMoved(this, event); }
  void FingerEnd(const TouchEvent& event) override { TouchEnded(this, event); }
  void FingerCancel(const TouchEvent& event) override { TouchCancelled(this, event); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  TouchHandler _handler;
};
