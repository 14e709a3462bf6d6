#pragma once
#include <cstdint>
#include <vector>

#include "object/maths.h"

struct Harmonics;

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
  unsigned ShadowTarget = 0;   // where the map can be read
  uint64_t ShadowVersion = 0;  // another one whenever it was drawn anew; 0: none
  float MoreOcclusion = 0;     // 1: what is baked counts twice
  std::vector<Other> Others;
  const Harmonics* Ambient = nullptr;

  // Views of one camera position share a map, which stands as the last of them needed it.
  void ReadShadowAs(const ViewLight& later) {
    if (ShadowMap != later.ShadowMap) return;
    ShadowFromWorld = later.ShadowFromWorld;
    ShadowVersion = later.ShadowVersion;
  }
  int ShadowSize() const { return ShadowTexel > 0 ? int(1 / ShadowTexel + 0.5f) : 0; }
};
