/*
 * Passes a trigger on once OnStart has run; earlier ones are dropped, not kept for later.
 */
#include "game/core/scene/gameplay_only_event.h"

#include "object/type.h"

TYPE(GameplayOnlyEvent, "Vantor.Utilities.GameplayOnlyEvent") {
  type.Base<Component>();
  type.Event("EventTriggeredAfterStart", &GameplayOnlyEvent::EventTriggeredAfterStart);
  type.Method("TriggerEvent", &GameplayOnlyEvent::TriggerEvent);
}

void GameplayOnlyEvent::TriggerEvent() {
  if (_didStart) EventTriggeredAfterStart();
}
