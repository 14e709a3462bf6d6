/*
 * Sets how often a texture repeats on a renderer's first material, so that its pattern keeps its
 * proportions when the object is stretched in x or y.
 */
#include "game/core/scene/renderer_ratio_to_uv.h"

#include "object/type.h"

TYPE(RendererRatioToUV, "Vantor.Utilities.RendererRatioToUV") {
  type.Base<Component>();
  type.Field("TexturePropertyName", &RendererRatioToUV::TexturePropertyName);
  type.Field("UseScaleInsteadOfBounds", &RendererRatioToUV::UseScaleInsteadOfBounds);
  type.Method("ApplyTiling", &RendererRatioToUV::ApplyTiling);
}

void RendererRatioToUV::ApplyTiling() {
  const Ref<Renderer> renderer = GetComponent<Renderer>();
  if (TexturePropertyName.empty() || !renderer || renderer->Materials().empty()) return;
  const Vec3 size = UseScaleInsteadOfBounds ? OwnObject().Scale() : renderer->WorldBounds().Size();
  Vec2 tiling(1);
  // 2 by 1 gives (1, 0.5) and 1 by 2 gives (0.5, 1). With both sides zero neither branch divides,
  // and the tiling stays 1.
  if (size.x > size.y) {
    tiling.y = size.y / size.x;
  } else if (size.y > 0) {
    tiling.x = size.x / size.y;
  }
  if (const Handle<Material>& material = renderer->OwnMaterials()[0]) {
    const Vec4 former = material->Tiling(TexturePropertyName);
    // Tiling and offset share one vector, so the former offset in z and w is handed back.
    material->SetTiling(TexturePropertyName, tiling, {former.z, former.w});
  }
}
