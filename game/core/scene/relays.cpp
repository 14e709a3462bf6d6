/*
 * Describes three components that pass calls on as events: one forwards values, one waits for the
 * start, and one chooses between two events by its locks. Their methods are registered by name so
 * that data can wire them to other events.
 */
#include "game/core/scene/relays.h"

#include "object/type.h"

// Each method pairs with the event of its own type; no value is converted on the way.
TYPE(AnimationEventRelay, "Vantor.Utilities.AnimationEventRelay") {
  type.Base<Component>();
  type.Event("IntEvent", &AnimationEventRelay::IntEvent);
  type.Event("FloatEvent", &AnimationEventRelay::FloatEvent);
  type.Event("StringEvent", &AnimationEventRelay::StringEvent);
  type.Method("OnIntEvent", &AnimationEventRelay::OnIntEvent);
  type.Method("OnFloatEvent", &AnimationEventRelay::OnFloatEvent);
  type.Method("OnStringEvent", &AnimationEventRelay::OnStringEvent);
}
TYPE(GameplayOnlyEvent, "Vantor.Utilities.GameplayOnlyEvent") {
  type.Base<Component>();
  type.Event("EventTriggeredAfterStart", &GameplayOnlyEvent::EventTriggeredAfterStart);
  type.Method("TriggerEvent", &GameplayOnlyEvent::TriggerEvent);
}
// IsLocked is not described, so data learns of a lock only through which event fires.
TYPE(LockableSceneEvent, "Vantor.Utilities.LockableSceneEvent") {
  type.Base<Component>();
  type.Event("UnlockedEventFired", &LockableSceneEvent::UnlockedEventFired);
  type.Event("LockedEventFired", &LockableSceneEvent::LockedEventFired);
  type.Method("SetLock", &LockableSceneEvent::SetLock);
  type.Method("ReleaseLock", &LockableSceneEvent::ReleaseLock);
  type.Method("TriggerEvent", &LockableSceneEvent::TriggerEvent);
}

void GameplayOnlyEvent::TriggerEvent() {
  // Set by OnStart and never cleared, so disabling the component later does not silence it.
  if (_didStart) EventTriggeredAfterStart();
}
