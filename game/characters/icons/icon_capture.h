#pragma once
// Small pictures of things, on nothing.
//
//   Handle<RenderTexture> silhouette = IconCaptureUtility::CaptureAlphaTexture(renderers, *camera, {256, 512});
//   Handle<Texture> icon = IconCaptureUtility::Capture(*camera, {256, 512}, 2);
#include <vector>

#include "game/visuals/outlines/outline_texture.h"
#include "render/camera.h"
#include "render/renderer.h"

// How a studio takes its pictures.
class RenderSettings : public Component {
 public:
  Ref<Camera> IconCamera;  // switched off; clears to nothing
  Int2 TextureSize{256, 256};
  Handle<OutlineSettingsAsset> OutlineSettings;  // none: there are no outlines

  // Drawn that many times larger and made smaller again, for soft edges: 1 to 3.
  float CaptureSizeMultiplier() const { return _captureSizeMultiplier; }
  void SetCaptureSizeMultiplier(float multiplier);

 private:
  DESCRIBED;
  float _captureSizeMultiplier = 3;
};

namespace IconCaptureUtility {
// White where they cover the view, else nothing.
Handle<RenderTexture> CaptureAlphaTexture(const std::vector<Ref<Renderer>>& renderers, Camera& camera, Int2 size);
// What the camera sees.
Handle<Texture> Capture(Camera& camera, Int2 size, float sizeMultiplier);
}  // namespace IconCaptureUtility
