#pragma once
// Whether touches reach the game's own touch widgets. Screen changes and loading screens switch them off.
#include "game/core/services/singleton.h"

class TouchManager : public SingletonComponent<TouchManager> {
  DESCRIBED;

 public:
  bool IsHandlingTouches() const { return _isHandlingTouches; }
  void SetHandlingTouches(bool handles) { _isHandlingTouches = handles; }

 private:
  bool _isHandlingTouches = true;
};
