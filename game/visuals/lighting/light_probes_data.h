#pragma once
// The baked light of a room as data, one entry for each of its probes: a mood that a room can be given, also in between
// two others.
//
//   Lighting::SetProbes(LightProbesUtility::SampleGradient({day->Data, dusk->Data, night->Data}, hour / 24));
#include <span>
#include <vector>

#include "assets/asset.h"
#include "render/light.h"

struct LightProbesData {
  struct SphericalHarmonicsL2Data {
    std::vector<float> Channel0, Channel1, Channel2;  // nine numbers each for red, green and blue; none: dark
  };
  std::vector<SphericalHarmonicsL2Data> BakedProbes;

  LightProbesData() = default;
  explicit LightProbesData(std::span<const Harmonics> light);
  std::vector<Harmonics> GetBakedProbes() const;
};

class LightProbesDataAsset : public Asset {
 public:
  LightProbesData Data;
};

namespace LightProbesUtility {
void AddAmbientLight(std::span<Harmonics> probes, Color color);
std::vector<Harmonics> Bake(std::span<const Vec3> positions, std::span<const Ref<Light>> lights);

Harmonics Lerp(const Harmonics& source, const Harmonics& destination, float ratio);
// As many as the source has; a destination that has fewer is a RangeError.
std::vector<Harmonics> Lerp(std::span<const Harmonics> source, std::span<const Harmonics> destination, float ratio);
// Of moods in a row, from the first (0) to the last (1); empty without any.
std::vector<Harmonics> SampleGradient(std::span<const LightProbesData> gradient, float ratio);
}  // namespace LightProbesUtility
