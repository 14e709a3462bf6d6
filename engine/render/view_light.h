#pragma once
#include <cstdint>
#include <vector>

#include "object/maths.h"

struct Harmonics;

// What throws a shadow: as it stood when the map was drawn.
struct Caster {
  uint64_t Look = 0;  // another one after every change of its shadow
  Bounds Box;         // in the map: 0 to 1, away from the sun
};

// The part of the light that is the same for everything in one view.
struct ViewLight {
  static constexpr int MaxOthers = 8;
  struct Other {
    Vec4 Place{0}, Color{0}, Forward{0};
  };
  Vec3 Sun;       // towards it
  Vec3 SunColor;  // linear; zero: none
  Mat4 ShadowFromWorld{1};
  unsigned ShadowMap = 0;  // 0: none
  float ShadowTexel = 0;
  const std::vector<Caster>* Casters = nullptr;  // without a graphics chip
  float MoreOcclusion = 0;                       // 1: what is baked counts twice
  std::vector<Other> Others;
  const Harmonics* Ambient = nullptr;
};
