#pragma once
// The light that reaches one place.
#include "render/light.h"

// What the probes gave for one thing; blended anew when it has moved or they have changed.
class ProbedLight {
 public:
  static bool AreThere();
  const Harmonics& At(Vec3 place);

 private:
  Harmonics _light;
  Vec3 _place;
  uint32_t _version = 0;
};

int StrongestLights(const ViewLight& light, const Bounds& box);  // a bit for each, at most Quality::PixelLights
