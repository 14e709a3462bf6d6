// ProbeFeature: how far around the view a device keeps things ready.
//
//   "ProbeFeature": { "Settings": [{ "Tier": "Low", "Probe": "Probe", "ActiveDistance": 5, "LoadedDistance": 6 }] }
#include "game/platform/performance/tiered_feature.h"
#include "game/scene/theatre/proxy_culling_group_probe.h"
#include "object/type.h"

struct ProbeSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Memory;
  Ref<ProxyCullingGroupProbe> Probe;
  float ActiveDistance = 0, LoadedDistance = 0;

  void Apply() const {
    // Both are 0 while the room is put away behind the wardrobe: it must not wake there.
    if (!Probe || (Probe->ActiveDistance() == 0 && Probe->LoadedDistance() == 0)) return;
    Probe->SetLoadedDistance(LoadedDistance);
    Probe->SetActiveDistance(ActiveDistance);
  }
};
TYPE(ProbeSetting, "Vantor.QualityTiers.ProbeSetting") {
  type.Field("Tier", &ProbeSetting::Tier);
  type.Field("Probe", &ProbeSetting::Probe);
  type.Field("ActiveDistance", &ProbeSetting::ActiveDistance).NonNegative();
  type.Field("LoadedDistance", &ProbeSetting::LoadedDistance).NonNegative();
}
using ProbeFeature = FeatureOf<ProbeSetting>;
TYPE(ProbeFeature, "Vantor.QualityTiers.ProbeFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &ProbeFeature::_settings);
}
