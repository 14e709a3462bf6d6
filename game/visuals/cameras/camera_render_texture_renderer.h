#pragma once
// CameraRenderTextureRenderer: the camera beside it shows a texture in place of what it sees.
#include "render/camera.h"

class CameraRenderTextureRenderer : public Component, public IImageEffect {
  DESCRIBED;

 public:
  void SetRenderTexture(Handle<RenderTexture> texture) { _renderTexture = std::move(texture); }

  bool ChangesPicture() const override { return bool(_renderTexture); }
  void Apply(RenderTexture& source, const DrawTarget& destination) override;

 private:
  Handle<RenderTexture> _renderTexture;
};
