/*
 * Draws what a camera sees into small textures, either in its own colours or as a white
 * silhouette. Capture draws larger than asked and shrinks the result, while CaptureAlphaTexture
 * repaints the given renderers for one drawing. Both leave placing the camera and setting its
 * aspect to the caller.
 */
#include "game/characters/icons/icon_capture.h"

#include <algorithm>

#include "game/core/scene/images.h"
#include "object/type.h"
#include "render/command_list.h"
#include "scene/scene_object.h"

TYPE(RenderSettings, "Vantor.Game.IconCapture.RenderSettings") {
  type.Base<Component>();
  type.Field("Camera", &RenderSettings::IconCamera);
  type.Field("ViewportBorder", &RenderSettings::ViewportBorder);
  type.Field("TextureSize", &RenderSettings::TextureSize);
  type.Field("OutlineSettings", &RenderSettings::OutlineSettings);
  // Goes through the setter, so a value from data is held to the same range as one from code: 5
  // becomes 3.
  type.Field("CaptureSizeMultiplier", &RenderSettings::CaptureSizeMultiplier,
             &RenderSettings::SetCaptureSizeMultiplier);
}

namespace {
// Paints everything with one material until it goes.
class Repainted {
 public:
  Repainted(const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& paint) {
    for (const Ref<Renderer>& renderer : renderers) {
      // Renderers that are skipped here get no entry, so the destructor leaves their materials
      // alone.
      if (!renderer || !renderer->IsActiveAndEnabled()) continue;
      _former.emplace_back(renderer, renderer->Materials());
      renderer->SetMaterials({paint});
    }
  }
  ~Repainted() {
    for (auto& [renderer, materials] : _former) renderer->SetMaterials(std::move(materials));
  }
  Repainted(const Repainted&) = delete;

 private:
  std::vector<std::pair<Ref<Renderer>, std::vector<Handle<Material>>>> _former;
};
}  // namespace

void RenderSettings::SetCaptureSizeMultiplier(float multiplier) {
  _captureSizeMultiplier = std::clamp(multiplier, 1.0f, 3.0f);
}

Handle<RenderTexture> IconCaptureUtility::CaptureAlphaTexture(const std::vector<Ref<Renderer>>& renderers,
                                                              Camera& camera, Int2 size) {
  const Handle<Material> white = Material::Make("silhouette");
  white->Set("_Cull", 0);
  // Must be a named local: the guard has to live until Render has returned, and only then gives
  // the materials back.
  const Repainted repainted(renderers, white);
  return ImageManager::Render(camera, size.x, size.y);
}

Handle<Texture> IconCaptureUtility::Capture(Camera& camera, Int2 size, float sizeMultiplier) {
  const Handle<RenderTexture> icon = RenderTexture::Temporary({.Width = size.x, .Height = size.y});
  // A size of 256 by 512 with a multiplier of 2 is drawn at 512 by 1024. Fractions are cut off.
  const Int2 drawn(Vec2(size) * sizeMultiplier);
  CommandList shrink;
  shrink.Blit(ImageManager::Render(camera, drawn.x, drawn.y), icon, Material::Make("shrink"));
  // The blit is only recorded until this runs, so it must come before the texture is read.
  shrink.Run();
  return ToTexture2D(*icon, 4, false);
}
