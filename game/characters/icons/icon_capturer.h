#pragma once
// What an author wants pictures of, and how: IconCapturer says it of things, ClothingCapturer of clothes. They only
// hold it; whoever takes the pictures walks their lists, as the workbench's studio does.
//
//   "IconCapturer": { "CaptureSettings": [{
//     "RenderSettingsPrefab": "Workbench/studio/Icons", "AssetsToCapture": ["props/mug/mug.glb"] }] }
#include <string>
#include <vector>

#include "assets/asset.h"
#include "game/scene/tags/tag.h"
#include "object/maths.h"
#include "scene/component.h"

class OverrideController;
class TagAnimatorAsset;
class Template;

struct CaptureSettings {
  Handle<Template> RenderSettingsPrefab;  // a studio: bears RenderSettings
  bool FrameAssets = true;                // each fills its picture
  bool OutlineEnabled = true;
  std::string IconFileNamePrefix = "Icon_", OptionalNameSuffix;
};

struct IconCaptureSettings : CaptureSettings {
  std::string IconType;
  std::string OptionalDestinationFolder;
  std::vector<Handle<Template>> AssetsToCapture;
};

struct ClothingCaptureSettings : CaptureSettings {
  std::string Name, DestinationFolder;
  std::vector<Handle<Template>> ClothingToCapture;
  Vec3 Rotation{0, 180, 0};
  Tag OmittedRendererTag;  // what bears it is left out

  // The body that wears them, and how it stands.
  std::string RootBoneName = "Root_skn", AnimatorState;
  Handle<OverrideController> BodyAnimatorOverrideController;
  Handle<TagAnimatorAsset> TaggedAnimatorParameters;
  bool DisableAdditiveLayer = false;
  std::string DisableAdditiveLayerParameterName = "NoAdditive";
  bool SaveFramingClip = false;
};

template <class TSettings>
class CapturerOf : public Component {
 public:
  std::string RenderSettingsPrefabFolder;
  Handle<Template> RenderSettingsPrefabTemplate;  // what new studios begin with
  std::vector<TSettings> CaptureSettings;
};

class IconCapturer : public CapturerOf<IconCaptureSettings> {
  DESCRIBED;
};
class ClothingCapturer : public CapturerOf<ClothingCaptureSettings> {
  DESCRIBED;
};
