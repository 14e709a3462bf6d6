#pragma once
// OutlineTexture: a soft rim around a picture, for icons: grey, from what the picture covers.
//
//   Handle<RenderTexture> rim = OutlineTexture::GetOutline(silhouette, settings->OutlineTextureSettings);
#include "assets/asset.h"
#include "game/visuals/outlines/outline_blur.h"

class OutlineSettingsAsset : public Asset {
  DESCRIBED;

 public:
  OutlineBlur OutlineTextureSettings;
};

namespace OutlineTexture {
Handle<RenderTexture> GetOutline(const Handle<RenderTexture>& alphaSource, const OutlineBlur& settings);
}
