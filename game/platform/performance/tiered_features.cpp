// What the levels of a device set in the engine: see tiered_feature.h.
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/performance/dynamic_resolution_service.h"
#include "game/platform/performance/texture_scaler.h"
#include "game/platform/performance/tiered_feature.h"
#include "object/log.h"
#include "object/type.h"
#include "render/effects.h"
#include "render/light.h"
#include "render/quality.h"
#include "render/shader.h"

TYPE(TieredFeature, "Vantor.QualityTiers.TieredFeature") { type.Base<Component>(); }

// Without a benchmarking service the feature stays idle: no level is asked for and nothing is
// changed. Otherwise it listens first and then asks at once, so a level already known applies on
// waking, and each later completed run leads back to Ask.
void TieredFeature::OnWake() {
  const Ref<IBenchmarkingService> service = CoreServices::Get<IBenchmarkingService>();
  if (!service) return;
  service->RunAllCompleted.Add(this, &TieredFeature::Ask);
  Ask();
}

// _applied is empty at first, so the first call goes through even for None; that is when FeatureOf
// remembers the values in force. Later calls act only when the level has changed, so a repeated
// run with the same result neither sets values nor raises events again.
void TieredFeature::Ask() {
  const PerformanceLevel level = LevelOf(BenchmarkID());
  if (_applied == level) return;
  // Noted before ApplyTier, so that a call which comes back here with the same level meanwhile
  // ends at the comparison above.
  _applied = level;
  ApplyTier(level);
}

// How surfaces are drawn, and how many lights reach a thing.
struct ShaderSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Drawing;
  // Apply writes both fields, so an entry meant only for MaxDetail sets the number of lights as
  // well.
  int MaxDetail = 600, PixelLights = 2;

  // The empty braces stand for the TierSetting base, whose Tier stays None; the other values
  // follow in the order of the fields. When FeatureOf puts them back, the message in Apply
  // therefore names None.
  static ShaderSetting InForce() { return {{}, Quality::MaxShaderDetail, Quality::PixelLights}; }
  void Apply() const {
    Quality::MaxShaderDetail = MaxDetail;
    Quality::PixelLights = PixelLights;
    Log::Message("Applying benchmarked shader settings:\n\tTier: " + std::string(Types::NameOf(Tier)) +
                 "\tShader LOD: " + std::to_string(MaxDetail) + "\tPixel Light Count: " + std::to_string(PixelLights));
  }
};
TYPE(ShaderSetting, "Vantor.QualityTiers.ShaderSetting") {
  type.Field("Tier", &ShaderSetting::Tier);
  type.Field("MaxDetail", &ShaderSetting::MaxDetail);
  type.Field("PixelLights", &ShaderSetting::PixelLights);
}
using ShaderFeature = FeatureOf<ShaderSetting>;
TYPE(ShaderFeature, "Vantor.QualityTiers.ShaderFeature") {
  type.Base<TieredFeature>();
  // Decides in FeatureOf::OnDestroyed whether the remembered values are put back: true leaves the
  // last applied tier in force after the feature has gone.
  type.Field("IsGlobalSetting", &ShaderFeature::_isGlobalSetting);
  type.Field("Settings", &ShaderFeature::_settings);
}

struct ShadowSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Drawing;
  ShadowQuality Quality;

  // Within this struct Quality is the member, so the engine's settings need the leading ::.
  static ShadowSetting InForce() { return {{}, ::Quality::Shadow}; }
  void Apply() const { ::Quality::Shadow = Quality; }
};
TYPE(ShadowQuality, "Vantor.QualityTiers.ShadowQualitySettings") {
  type.Field("ShadowCascade2Split", &ShadowQuality::Split2);
  type.Field("ShadowCascade4Split", &ShadowQuality::Split4);
  type.Field("ShadowCascades", &ShadowQuality::Cascades);
  type.Field("ShadowDistance", &ShadowQuality::Distance);
  type.Field("ShadowmaskMode", &ShadowQuality::MaskMode);
  type.Field("ShadowNearPlaneOffset", &ShadowQuality::NearOffset);
  type.Field("ShadowProjection", &ShadowQuality::Projection);
  type.Field("ShadowResolution", &ShadowQuality::Resolution);
  type.Field("Shadows", &ShadowQuality::Shadows);
}
TYPE(ShadowSetting, "Vantor.QualityTiers.ShadowSetting") {
  type.Field("Tier", &ShadowSetting::Tier);
  type.Field("Quality", &ShadowSetting::Quality);
}
using ShadowFeature = FeatureOf<ShadowSetting>;
TYPE(ShadowFeature, "Vantor.QualityTiers.ShadowFeature") {
  type.Base<TieredFeature>();
  type.Field("IsGlobalSetting", &ShadowFeature::_isGlobalSetting);
  type.Field("Settings", &ShadowFeature::_settings);
}

// A single lamp.
struct LightingSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Drawing;
  Ref<::Light> Light;
  bool IsEnabled = true;
  ShadowKind Shadow = ShadowKind::None;
  int ShadowSize = 0;

  // Nothing is remembered for a lamp: there is no InForce, so neither a new level without an entry
  // nor the end of the feature takes these values back.
  void Apply() const {
    if (!Light) return;
    Light->SetEnabled(IsEnabled);
    // The comma keeps both assignments under the if; a lamp that is switched off keeps the shadow
    // values it had.
    if (IsEnabled) Light->Shadow = Shadow, Light->ShadowSize = ShadowSize;
  }
};
TYPE(LightingSetting, "Vantor.QualityTiers.LightingSetting") {
  type.Field("Tier", &LightingSetting::Tier);
  type.Field("Light", &LightingSetting::Light);
  type.Field("IsEnabled", &LightingSetting::IsEnabled);
  type.Field("Shadow", &LightingSetting::Shadow);
  type.Field("ShadowSize", &LightingSetting::ShadowSize);
}
using LightingFeature = FeatureOf<LightingSetting>;
TYPE(LightingFeature, "Vantor.QualityTiers.LightingFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &LightingFeature::_settings);
}

struct PostProcessSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Drawing;
  Ref<::Camera> Camera;
  Handle<PostProfile> Profile;

  void Apply() const {
    // An entry without a profile leaves the camera as it is; it does not clear a profile already
    // there.
    if (!Camera || !Profile) return;
    // A PostProcess already on the camera is reused, so applying another tier changes its profile
    // instead of adding a second component.
    const Ref<PostProcess> known = Camera->GetComponent<PostProcess>();
    (known ? *known : Camera->OwnObject().AddComponent<PostProcess>()).Profile = Profile;
  }
};
TYPE(PostProcessSetting, "Vantor.QualityTiers.PostProcessSetting") {
  type.Field("Tier", &PostProcessSetting::Tier);
  type.Field("Camera", &PostProcessSetting::Camera);
  type.Field("Profile", &PostProcessSetting::Profile);
}
using PostProcessFeature = FeatureOf<PostProcessSetting>;
TYPE(PostProcessFeature, "Vantor.QualityTiers.PostProcessFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &PostProcessFeature::_settings);
}

// Acts on textures that are loaded after it.
struct MipMapSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Memory;
  // Each skipped mip halves width and height: with 2, a texture of 1024 by 1024 starts at 256 by
  // 256.
  int SkippedMips = 0;
  std::map<std::string, float> ShaderFloats;

  void Apply() const {
    Quality::SkippedMips = SkippedMips;
    std::string told =
        "MipMaps @ Tier:" + std::string(Types::NameOf(Tier)) + "\t MasterTextureLimit=" + std::to_string(SkippedMips);
    // The map goes through its names in sorted order, so the lines of the message do not depend on
    // the order in the data.
    for (const auto& [name, value] : ShaderFloats) {
      Shaders::SetGlobal(name, value);
      told += "\n\tShader:" + name + " = " + std::to_string(value);
    }
    Log::Message(told);
  }
};
TYPE(MipMapSetting, "Vantor.QualityTiers.MipMapSetting") {
  type.Field("Tier", &MipMapSetting::Tier);
  type.Field("SkippedMips", &MipMapSetting::SkippedMips).NonNegative();
  type.Field("ShaderFloats", &MipMapSetting::ShaderFloats);
}
using MipMapFeature = FeatureOf<MipMapSetting>;
TYPE(MipMapFeature, "Vantor.QualityTiers.MipMapFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &MipMapFeature::_settings);
}

struct TextureSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Memory;
  Ref<SceneObject> Container;  // with an ITextureScaler
  float Scale = 1;

  void Apply() const {
    // Looked up by interface, so any component that implements ITextureScaler will do. An entry
    // with no container, or with one that lacks such a component, is passed over.
    if (const auto scaler = Container ? Container->GetComponent<ITextureScaler>() : nullptr)
      scaler->ScaleTexture(Scale);
  }
};
TYPE(TextureSetting, "Vantor.QualityTiers.TextureSetting") {
  type.Field("Tier", &TextureSetting::Tier);
  type.Field("Container", &TextureSetting::Container);
  type.Field("Scale", &TextureSetting::Scale).NonNegative();
}
using TextureFeature = FeatureOf<TextureSetting>;
TYPE(TextureFeature, "Vantor.QualityTiers.TextureFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &TextureFeature::_settings);
}

// Where pixels are very small, a coarser picture is hardly seen: other limits hold for the scale of rooms.
struct DynamicResolutionTierSettings : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Drawing;
  float DpiThreshold = 0;  // of the display, at least
  Handle<DynamicResolutionSettings> Settings;

  void Apply() const {
    // The threshold itself counts: with 400, a display of 400 dpi gets Settings and one of 350 an
    // empty handle. SetLimits is called in both cases, so an entry whose threshold is not reached
    // still speaks to the service.
    const bool isDense = Host::Current().Device->Dpi() >= DpiThreshold;
    if (const auto service = CoreServices::Get<IDynamicResolutionService>())
      service->SetLimits(isDense ? Settings : Handle<DynamicResolutionSettings>());
  }
};
TYPE(DynamicResolutionTierSettings, "Vantor.QualityTiers.DynamicResolutionTierSettings") {
  type.Field("Tier", &DynamicResolutionTierSettings::Tier);
  type.Field("DpiThreshold", &DynamicResolutionTierSettings::DpiThreshold).NonNegative();
  type.Field("Settings", &DynamicResolutionTierSettings::Settings);
}
using DynamicResolutionFeature = FeatureOf<DynamicResolutionTierSettings>;
TYPE(DynamicResolutionFeature, "Vantor.QualityTiers.DynamicResolutionFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &DynamicResolutionFeature::_settings);
}

// Raises an event for each level, to which data wires what is to happen.
class PerformanceEventFeature : public TieredFeature {
  DESCRIBED;

 public:
  void ApplyTier(PerformanceLevel tier) override {
    switch (tier) {
      // None raises nothing, so what is wired to the events waits until there is a level.
      case PerformanceLevel::None: return;
      case PerformanceLevel::Low: return Low();
      case PerformanceLevel::Medium: return Medium();
      case PerformanceLevel::High: return High();
    }
  }

 protected:
  std::string_view BenchmarkID() const override { return _benchmarkID; }

 private:
  std::string _benchmarkID{Benchmarks::Drawing};
  Event<> Low, Medium, High;
};
TYPE(PerformanceEventFeature, "Vantor.QualityTiers.PerformanceEventFeature") {
  type.Base<TieredFeature>();
  type.Field("BenchmarkID", &PerformanceEventFeature::_benchmarkID);
  type.Event("Low", &PerformanceEventFeature::Low);
  type.Event("Medium", &PerformanceEventFeature::Medium);
  type.Event("High", &PerformanceEventFeature::High);
}

// Lets data switch on what only some devices can bear.
class TieredFeatureSupportHandler : public TieredFeature {
  DESCRIBED;

 public:
  // Relies on the levels rising from None to High. With Medium as the minimum, Low raises
  // Unsupported, while Medium and High raise Supported. A level of None on waking raises
  // Unsupported too, and Supported may follow once a run has ended, so both events can come in one
  // life of the component.
  void ApplyTier(PerformanceLevel tier) override { tier < _minimumPerformanceLevel ? Unsupported() : Supported(); }

 protected:
  std::string_view BenchmarkID() const override { return _benchmarkID; }

 private:
  std::string _benchmarkID{Benchmarks::Memory};
  // With None no level is lower, so Supported is raised whatever the device reaches.
  PerformanceLevel _minimumPerformanceLevel = PerformanceLevel::None;
  Event<> Supported, Unsupported;
};
TYPE(TieredFeatureSupportHandler, "Vantor.QualityTiers.TieredFeatureSupportHandler") {
  type.Base<TieredFeature>();
  type.Field("BenchmarkID", &TieredFeatureSupportHandler::_benchmarkID);
  type.Field("MinimumPerformanceLevel", &TieredFeatureSupportHandler::_minimumPerformanceLevel);
  type.Event("Supported", &TieredFeatureSupportHandler::Supported);
  type.Event("Unsupported", &TieredFeatureSupportHandler::Unsupported);
}

// Where the processor draws, soft edges cost as much as a quarter of a room's pixels: a finer scale shows more.
class SoftEdges : public Component {
 public:
  void LeaveOut() {
    // Only a count of 0 is changed, so any other number of samples stays, and a second call finds
    // 1 and does nothing. With a graphics chip nothing happens.
    if (!Quality::HasGraphicsChip() && Quality::Samples == 0) Quality::Samples = 1;
  }
};
TYPE(SoftEdges, "Vantor.QualityTiers.SoftEdges") {
  type.Base<Component>();
  type.Method("LeaveOut", &SoftEdges::LeaveOut);
}
