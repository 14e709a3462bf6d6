/*
 * Describes both components to data and edits the receivers: AddReceiver logs an error for an
 * object already listed and leaves the list as it is, and RemoveReceiver of an unlisted one
 * changes nothing.
 */
#include "game/ui/pointer/event_forwarder.h"

#include <algorithm>

#include "object/log.h"
#include "object/type.h"

TYPE(EventForwarder, "Vantor.Triggers.EventForwarder") {
  type.Base<Component>();
  type.Field("EventMask", &EventForwarder::_eventMask);
  type.Field("EventReceivers", &EventForwarder::_eventReceivers);
}
TYPE(EventSystemBlocker, "Vantor.Triggers.EventSystemBlocker") { type.Base<Component>(); }

void EventForwarder::AddReceiver(SceneObject& receiver) {
  if (std::find(_eventReceivers.begin(), _eventReceivers.end(), Ref<SceneObject>(receiver)) != _eventReceivers.end()) {
    Log::Error("Adding a receiver that was already there. What u doin?", receiver);
  } else {
    _eventReceivers.emplace_back(receiver);
  }
}

void EventForwarder::RemoveReceiver(SceneObject& receiver) { std::erase(_eventReceivers, Ref<SceneObject>(receiver)); }
