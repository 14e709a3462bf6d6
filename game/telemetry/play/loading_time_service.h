#pragma once
// LoadingTimeService: how long the last loading screen was shown. It is made right after the loading screens, so it has
// measured when others hear that one is gone.
#include <cstdint>

#include "object/object.h"

class LoadingTimeService : public Object {
 public:
  LoadingTimeService();
  int32_t DisplayedDuration = 0;  // whole seconds

 private:
  float _shownSince = 0;
};
