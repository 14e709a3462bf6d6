/*
 * Registers the two types by name and hands an event type to the game event dispatcher, together
 * with the view the sender has at that moment.
 */
#include "game/ui/flow/view_events.h"

#include "game/core/services/game_event_dispatcher.h"
#include "object/type.h"

TYPE(ViewEventsSender, "Vantor.Flow.ViewEventsSender") { type.Base<ViewComponent>(); }
TYPE(ViewInitializer, "Vantor.Flow.ViewInitializer") {
  type.Base<Component>();
  type.Event("Awake", &ViewInitializer::Awake);
  type.Event("OnEnable", &ViewInitializer::Enabled);
}

void ViewEventsSender::Send(ViewEventType type) {
  GameEventDispatcher::DispatchEvent(ViewGameEvent{type, CurrentView});
}
