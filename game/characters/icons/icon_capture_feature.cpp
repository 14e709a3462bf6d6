// A device with little memory takes smaller pictures of dolls and clothes.
#include "game/characters/icons/icon_capture.h"
#include "game/platform/performance/tiered_feature.h"
#include "object/type.h"

// One tier's picture quality for one studio. With these defaults a picture is drawn at 1024 by
// 2048 and shrunk to 512 by 1024.
struct IconCaptureSetting : TierSetting {
  static constexpr std::string_view Benchmark = Benchmarks::Memory;
  Ref<RenderSettings> Studio;
  float CaptureSizeMultiplier = 2;
  Int2 TextureSize{512, 1024};

  // A setting without a studio does nothing. The multiplier is clamped by its setter, while the
  // size is taken as it is; the studio reads both at its next picture.
  void Apply() const {
    if (!Studio) return;
    Studio->SetCaptureSizeMultiplier(CaptureSizeMultiplier);
    Studio->TextureSize = TextureSize;
  }
};
TYPE(IconCaptureSetting, "Vantor.QualityTiers.IconCaptureSetting") {
  type.Field("Tier", &IconCaptureSetting::Tier);
  type.Field("RenderSettings", &IconCaptureSetting::Studio);
  type.Field("CaptureSizeMultiplier", &IconCaptureSetting::CaptureSizeMultiplier);
  type.Field("TextureSize", &IconCaptureSetting::TextureSize);
}
using IconCaptureFeature = FeatureOf<IconCaptureSetting>;
TYPE(IconCaptureFeature, "Vantor.QualityTiers.IconCaptureFeature") {
  type.Base<TieredFeature>();
  type.Field("Settings", &IconCaptureFeature::_settings);
}
