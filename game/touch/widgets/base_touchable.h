#pragma once
// BaseTouchable: what all widgets of the room share. One that is not active refuses fingers and lets go of those it
// has. Observers hear what becomes of it.
#include "game/core/services/observers.h"

class BaseTouchable : public Subject {
  DESCRIBED;

 public:
  bool IsActive() const { return _isActive; }
  void SetActive(bool isActive);
  bool ActiveStateOverride = false;  // then SetActive does nothing

  int GroupKey = -1, ObjKey = -1;  // for whoever tells widgets apart
  bool IsTouchLocked = false;      // a toggle is pressed, also while the finger has slid off

 protected:
  virtual void OnDeactivated() {}

 private:
  bool _isActive = true;
};
