#pragma once
// Tiered features: components that set something as this device's level wants it. A level without an entry leaves all
// as it is; several entries of a level apply in their order.
//
//   "ShaderFeature": { "IsGlobalSetting": true, "Settings": [{ "Tier": "Low", "MaxDetail": 200, "PixelLights": 1 }] }
//
// A new one is a record:
//
//   struct ShaderSetting : TierSetting {
//     static constexpr std::string_view Benchmark = Benchmarks::Drawing;
//     int MaxDetail = 600;
//     void Apply() const { Quality::MaxShaderDetail = MaxDetail; }
//     static ShaderSetting InForce() { ... }     // only if it is to be put back when the feature goes
//   };
//   using ShaderFeature = FeatureOf<ShaderSetting>;
#include "game/platform/performance/benchmarking_service.h"
#include "scene/component.h"

class TieredFeature : public Component {
  DESCRIBED;

 public:
  virtual void ApplyTier(PerformanceLevel tier) = 0;

 protected:
  void OnWake() override;  // asks for the level; and once more if benchmarks still run
  virtual std::string_view BenchmarkID() const = 0;

 private:
  void Ask();
  std::optional<PerformanceLevel> _applied;
};

struct TierSetting {
  PerformanceLevel Tier = PerformanceLevel::None;
};

template <class Setting>
class FeatureOf : public TieredFeature {
  DESCRIBED;

 public:
  void ApplyTier(PerformanceLevel tier) override {
    if constexpr (requires { Setting::InForce(); })
      if (!_before) _before = Setting::InForce();
    for (const Setting& setting : _settings)
      if (setting.Tier == tier) setting.Apply();
  }

 protected:
  std::string_view BenchmarkID() const override { return Setting::Benchmark; }
  void OnDestroyed() override {
    if (_before && !_isGlobalSetting) _before->Apply();
  }

 private:
  std::vector<Setting> _settings;
  // Stays when the feature goes. Needed where another scene's feature wakes before this one has gone.
  bool _isGlobalSetting = false;
  std::optional<Setting> _before;
};
