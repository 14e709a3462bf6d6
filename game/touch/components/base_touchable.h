#pragma once
// BaseTouchable: what the touch widgets of rooms have in common.
#include "game/core/services/observers.h"

class BaseTouchable : public Subject {
  DESCRIBED;

 public:
  int GroupKey = -1, ObjKey = -1;  // by which observers tell widgets apart
  bool IsTouchLocked = false;
  bool ActiveStateOverride = false;  // SetActive does nothing

  bool IsActive() const { return _isActive; }
  void SetActive(bool isActive) {
    if (!ActiveStateOverride) _isActive = isActive;
  }

 protected:
  bool _isActive = true;
};
