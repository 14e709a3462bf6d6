#pragma once
// The sounds of rooms, by the groups of the mixer that they play through. Where none is registered, there are none.
#include <string_view>

class IAudioService {
 public:
  virtual ~IAudioService() = default;
  // Everything that plays through that group; from full volume, unless the present one is preserved.
  virtual void FadeOut(std::string_view mixerGroupName, float seconds, bool preserveCurrentVolume) = 0;
};
