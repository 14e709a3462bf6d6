#include "game/visuals/cameras/camera_render_texture_renderer.h"

#include "object/type.h"
#include "render/command_list.h"

TYPE(CameraRenderTextureRenderer, "Vantor.Cameras.Effects.CameraRenderTextureRenderer") {
  type.Base<Component>();
  type.Field("RenderTexture", &CameraRenderTextureRenderer::_renderTexture);
}

void CameraRenderTextureRenderer::Apply(RenderTexture&, const DrawTarget& destination) {
  CommandList copy;
  copy.Blit(_renderTexture, destination);
  copy.Run();
}
