#pragma once
// ClothingDesignerUnwrapRenderer: draws garments into their texture, with all materials that they bear: each piece of
// cloth lies where its texture coordinates say.
//
//   dress->SetMaterials({cloth, sticker});     // of the shaders "garment" and "sticker"
//   ClothingDesignerUnwrapRenderer::Render(texture, {dress}, dress->OwnObject());
//
// A child's own garments are drawn as flat patches instead, which is sooner done: garment_builder.h.
#include <vector>

#include "render/texture.h"

class Renderer;
class SceneObject;

namespace ClothingDesignerUnwrapRenderer {
// What does not follow its texture coordinates is seen from one metre behind the target, which fills the texture with
// the metre around it. Between the pieces lies the first material without its print, and covers nothing.
void Render(const Handle<RenderTexture>& into, const std::vector<Ref<Renderer>>& renderers, const SceneObject& target);
}  // namespace ClothingDesignerUnwrapRenderer
