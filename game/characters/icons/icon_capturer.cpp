/*
 * Describes the capture settings and the two components that hold them, so that authored data can
 * fill them by name. The strings are the keys used in that data and must stay as they are for
 * existing data to be read. No pictures are taken here.
 */
#include "game/characters/icons/icon_capturer.h"

#include "animation/controller.h"
#include "assets/template.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/type.h"

TYPE(CaptureSettings, "Vantor.Game.IconCapture.CaptureSettings") {
  type.Field("RenderSettingsPrefab", &CaptureSettings::RenderSettingsPrefab);
  type.Field("FrameAssets", &CaptureSettings::FrameAssets);
  type.Field("OutlineEnabled", &CaptureSettings::OutlineEnabled);
  type.Field("IconFileNamePrefix", &CaptureSettings::IconFileNamePrefix);
  type.Field("OptionalNameSuffix", &CaptureSettings::OptionalNameSuffix);
}
// The base brings in the shared keys, so RenderSettingsPrefab and AssetsToCapture stand side by
// side in one entry of the data.
TYPE(IconCaptureSettings, "Vantor.Game.IconCapture.IconCaptureSettings") {
  type.Base<CaptureSettings>();
  type.Field("IconType", &IconCaptureSettings::IconType);
  type.Field("OptionalDestinationFolder", &IconCaptureSettings::OptionalDestinationFolder);
  type.Field("AssetsToCapture", &IconCaptureSettings::AssetsToCapture);
}
// DisableAdditiveLayerParameterName begins as "NoAdditive", the same animator parameter that the
// in-game studio sets while it poses a doll.
TYPE(ClothingCaptureSettings, "Vantor.VIX.IconCapture.ClothingCaptureSettings") {
  type.Base<CaptureSettings>();
  type.Field("Name", &ClothingCaptureSettings::Name);
  type.Field("DestinationFolder", &ClothingCaptureSettings::DestinationFolder);
  type.Field("ClothingToCapture", &ClothingCaptureSettings::ClothingToCapture);
  type.Field("Rotation", &ClothingCaptureSettings::Rotation);
  type.Field("OmittedRendererTag", &ClothingCaptureSettings::OmittedRendererTag);
  type.Field("RootBoneName", &ClothingCaptureSettings::RootBoneName);
  type.Field("AnimatorState", &ClothingCaptureSettings::AnimatorState);
  type.Field("BodyAnimatorOverrideController", &ClothingCaptureSettings::BodyAnimatorOverrideController);
  type.Field("TaggedAnimatorParameters", &ClothingCaptureSettings::TaggedAnimatorParameters);
  type.Field("DisableAdditiveLayer", &ClothingCaptureSettings::DisableAdditiveLayer);
  type.Field("DisableAdditiveLayerParameterName", &ClothingCaptureSettings::DisableAdditiveLayerParameterName);
  type.Field("SaveFramingClip", &ClothingCaptureSettings::SaveFramingClip);
}
// CapturerOf is a template without a description of its own, so its members are listed here and
// again for ClothingCapturer. A field added to the template must be added in both places.
TYPE(IconCapturer, "Vantor.Game.IconCapture.IconCapturer") {
  type.Base<Component>();
  type.Field("RenderSettingsPrefabFolder", &IconCapturer::RenderSettingsPrefabFolder);
  type.Field("RenderSettingsPrefabTemplate", &IconCapturer::RenderSettingsPrefabTemplate);
  type.Field("CaptureSettings", &IconCapturer::CaptureSettings);
}
TYPE(ClothingCapturer, "Vantor.VIX.IconCapture.ClothingCapturer") {
  type.Base<Component>();
  type.Field("RenderSettingsPrefabFolder", &ClothingCapturer::RenderSettingsPrefabFolder);
  type.Field("RenderSettingsPrefabTemplate", &ClothingCapturer::RenderSettingsPrefabTemplate);
  type.Field("CaptureSettings", &ClothingCapturer::CaptureSettings);
}
