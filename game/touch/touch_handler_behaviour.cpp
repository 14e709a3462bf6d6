/*
 * Offers touches as events on a component, whose handler is registered with the TouchManager from
 * enabling to disabling.
 */
#include "game/touch/touch_handler_behaviour.h"

#include "game/touch/touch_manager.h"
#include "object/type.h"

TYPE(TouchHandlerBehaviour, "Vantor.TouchInput.TouchHandlerBehaviour") {
  type.Base<Component>();
  type.Field("Handler", &TouchHandlerBehaviour::_handler);
  type.Event("TouchStarted", &TouchHandlerBehaviour::TouchStarted);
  type.Event("TouchMoved", &TouchHandlerBehaviour::TouchMoved);
  type.Event("TouchEnded", &TouchHandlerBehaviour::TouchEnded);
  type.Event("TouchCancelled", &TouchHandlerBehaviour::TouchCancelled);
}

void TouchHandlerBehaviour::OnEnabled() {
  // Set before registering, because a handler without a delegate refuses every finger.
  _handler.Delegate = this;
  TouchManager::Instance().AddTouchHandler(_handler);
}

void TouchHandlerBehaviour::OnDisabled() {
  if (!TouchManager::IsInstanceNull()) TouchManager::Instance().RemoveTouchHandler(_handler);
}

bool TouchHandlerBehaviour::FingerBegin(const TouchEvent& event) {
  // Without a filter every finger is accepted; one that is filtered out raises no TouchStarted and
  // is left unclaimed.
  if (Filter && !Filter(event)) return false;
  TouchStarted(this, event);
  return true;
}
