#pragma once
// Raises one event or the other, as long as somebody holds a lock. Each lock has a name, and counts once.
#include <set>
#include <string>

#include "object/event.h"
#include "scene/component.h"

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
