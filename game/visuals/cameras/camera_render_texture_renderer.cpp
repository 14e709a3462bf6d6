// CameraRenderTextureRenderer: the camera beside it shows a texture in place of what it sees.
#include "object/type.h"
#include "render/camera.h"
#include "render/command_list.h"

class CameraRenderTextureRenderer : public Component, public IImageEffect {
  DESCRIBED;

 public:
  // Apply copies the texture without checking it, so this has to be asked first; without a texture
  // it answers no.
  bool ChangesPicture() const override { return bool(_renderTexture); }
  void Apply(RenderTexture& source, const DrawTarget& destination) override;

 private:
  Handle<RenderTexture> _renderTexture;
};

TYPE(CameraRenderTextureRenderer, "Vantor.Cameras.Effects.CameraRenderTextureRenderer") {
  type.Base<Component>();
  type.Field("RenderTexture", &CameraRenderTextureRenderer::_renderTexture);
}

// The source is left unnamed because the camera's own picture is not used: the texture alone fills
// the destination.
void CameraRenderTextureRenderer::Apply(RenderTexture&, const DrawTarget& destination) {
  CommandList copy;
  copy.Blit(_renderTexture, destination);
  // The list is local, so it has to run before Apply returns.
  copy.Run();
}
