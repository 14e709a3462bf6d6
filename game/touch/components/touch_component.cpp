/*
 * Ties a widget's touch part to the TouchManager through a handler whose delegate is the part
 * itself.
 */
#include "game/touch/components/touch_component.h"

#include "game/touch/touch_manager.h"

BaseTouchComponent::BaseTouchComponent(Component& widget, bool swallows) : _widget(widget) {
  _touchHandler.Delegate = this;
  _touchHandler.SwallowsTouches = swallows;
}

void BaseTouchComponent::RegisterTouchComponent(TouchPriority priority) {
  _touchHandler.Priority = priority;
  if (!TouchManager::IsInstanceNull()) TouchManager::Instance().AddTouchHandler(_touchHandler);
}

void BaseTouchComponent::UnregisterTouchComponent() {
  // The destructor comes through here too, perhaps when the manager has already gone.
  if (!TouchManager::IsInstanceNull()) TouchManager::Instance().RemoveTouchHandler(_touchHandler);
}
