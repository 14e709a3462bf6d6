#include "game/visuals/outlines/outline_texture.h"

#include <algorithm>

#include "object/type.h"

TYPE(OutlineSettingsAsset, "Vantor.Game.Outlines.OutlineSettingsAsset") {
  type.Base<Asset>();
  type.Field("OutlineTextureSettings", &OutlineSettingsAsset::OutlineTextureSettings);
}

Handle<RenderTexture> OutlineTexture::GetOutline(const Handle<RenderTexture>& alphaSource,
                                                 const OutlineBlur& settings) {
  if (!alphaSource) return nullptr;
  const Int2 size =
      glm::max(Int2(alphaSource->Width(), alphaSource->Height()) / std::max(settings.Downscale, 1), Int2(1));
  const TargetInfo grey{.Width = size.x, .Height = size.y, .Format = PixelFormat::R8};
  const Handle<RenderTexture> first = RenderTexture::Temporary(grey), second = RenderTexture::Temporary(grey);
  CommandList commands;
  commands.Blit(alphaSource, first, Material::Make("inverse"));
  const DrawTarget result = settings.Record(commands, first, second, size);
  commands.Run();
  return result.Texture;
}
