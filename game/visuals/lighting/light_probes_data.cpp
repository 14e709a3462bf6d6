#include "game/visuals/lighting/light_probes_data.h"

#include <algorithm>
#include <cmath>

#include "game/core/scene/lights.h"
#include "object/error.h"
#include "object/type.h"

TYPE(LightProbesData::SphericalHarmonicsL2Data, "Vantor.Game.Lighting.SphericalHarmonicsL2Data") {
  type.Field("Channel0", &LightProbesData::SphericalHarmonicsL2Data::Channel0);
  type.Field("Channel1", &LightProbesData::SphericalHarmonicsL2Data::Channel1);
  type.Field("Channel2", &LightProbesData::SphericalHarmonicsL2Data::Channel2);
}
TYPE(LightProbesData, "Vantor.Game.Lighting.LightProbesData") {
  type.Field("BakedProbes", &LightProbesData::BakedProbes);
}
TYPE(LightProbesDataAsset, "Vantor.Game.Lighting.Assets.LightProbesDataAsset") {
  type.Base<Asset>();
  type.Field("Data", &LightProbesDataAsset::Data);
}

LightProbesData::LightProbesData(std::span<const Harmonics> light) {
  for (const Harmonics& probe : light)
    BakedProbes.push_back({{std::begin(probe.C[0]), std::end(probe.C[0])},
                           {std::begin(probe.C[1]), std::end(probe.C[1])},
                           {std::begin(probe.C[2]), std::end(probe.C[2])}});
}

std::vector<Harmonics> LightProbesData::GetBakedProbes() const {
  std::vector<Harmonics> light(BakedProbes.size());
  for (size_t i = 0; i < light.size(); ++i) {
    const SphericalHarmonicsL2Data& data = BakedProbes[i];
    float(*channel)[9] = light[i].C;
    for (const std::vector<float>* numbers : {&data.Channel0, &data.Channel1, &data.Channel2})
      std::copy_n(numbers->begin(), std::min<size_t>(numbers->size(), 9), *channel++);
  }
  return light;
}

// LightProbeTetrahedralizer: stands in a scene whose probes come after the others, and has all of them found anew.
class LightProbeTetrahedralizer : public Component {
 protected:
  void OnStart() override { Lighting::RebuildProbes(); }
};
TYPE(LightProbeTetrahedralizer, "Vantor.Game.Lighting.Behaviours.LightProbeTetrahedralizer") { type.Base<Component>(); }

namespace LightProbesUtility {
void AddAmbientLight(std::span<Harmonics> probes, Color color) {
  for (Harmonics& probe : probes) probe.AddAmbient(color);
}

std::vector<Harmonics> Bake(std::span<const Vec3> positions, std::span<const Ref<Light>> lights) {
  std::vector<Harmonics> probes;
  for (const Vec3& position : positions) probes.push_back(WithLights({}, lights, position));
  return probes;
}

Harmonics Lerp(const Harmonics& source, const Harmonics& destination, float ratio) {
  Harmonics blend;
  for (int channel = 0; channel < 3; ++channel)
    for (int i = 0; i < 9; ++i)
      blend.C[channel][i] = std::lerp(source.C[channel][i], destination.C[channel][i], std::clamp(ratio, 0.0f, 1.0f));
  return blend;
}

std::vector<Harmonics> Lerp(std::span<const Harmonics> source, std::span<const Harmonics> destination, float ratio) {
  if (destination.size() < source.size()) throw RangeError("destination");
  std::vector<Harmonics> blend;
  for (size_t i = 0; i < source.size(); ++i) blend.push_back(Lerp(source[i], destination[i], ratio));
  return blend;
}

std::vector<Harmonics> SampleGradient(std::span<const LightProbesData> gradient, float ratio) {
  if (gradient.empty()) return {};
  const float place = std::clamp(ratio, 0.0f, 1.0f) * float(gradient.size() - 1);
  const size_t first = size_t(place);
  if (first + 1 == gradient.size()) return gradient[first].GetBakedProbes();
  return Lerp(gradient[first].GetBakedProbes(), gradient[first + 1].GetBakedProbes(), place - float(first));
}
}  // namespace LightProbesUtility
