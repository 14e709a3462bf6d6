/*
 * Describes the two events and the lock methods by name. A key set twice is released by one call,
 * but two different keys need a release each.
 */
#include "game/core/scene/lockable_scene_event.h"

#include "object/type.h"

TYPE(LockableSceneEvent, "Vantor.Utilities.LockableSceneEvent") {
  type.Base<Component>();
  type.Event("UnlockedEventFired", &LockableSceneEvent::UnlockedEventFired);
  type.Event("LockedEventFired", &LockableSceneEvent::LockedEventFired);
  type.Method("SetLock", &LockableSceneEvent::SetLock);
  type.Method("ReleaseLock", &LockableSceneEvent::ReleaseLock);
  type.Method("TriggerEvent", &LockableSceneEvent::TriggerEvent);
}
