#pragma once
// Small parts that stand between one event and another. Data places them and wires their events.
#include <set>
#include <string>

#include "object/event.h"
#include "scene/component.h"

// For clips, whose events can only call a method beside the player.
class AnimationEventRelay : public Component {
  DESCRIBED;

 public:
  Event<int> IntEvent;
  Event<float> FloatEvent;
  Event<std::string> StringEvent;

 private:
  void OnIntEvent(int value) { IntEvent(value); }
  void OnFloatEvent(float value) { FloatEvent(value); }
  void OnStringEvent(const std::string& value) { StringEvent(value); }
};

// Keeps quiet while the scene is still being set up.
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

// Raises one event or the other, as long as somebody holds a lock. Each lock has a name, and counts once.
class LockableSceneEvent : public Component {
  DESCRIBED;

 public:
  Event<> UnlockedEventFired, LockedEventFired;
  void SetLock(const std::string& key) { _locks.insert(key); }
  void ReleaseLock(const std::string& key) { _locks.erase(key); }
  bool IsLocked() const { return !_locks.empty(); }
  void TriggerEvent() { IsLocked() ? LockedEventFired() : UnlockedEventFired(); }

 private:
  std::set<std::string> _locks;
};
