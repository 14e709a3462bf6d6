/*
 * Fits a texture's tiling to an object's proportions, and keeps a tree of objects on a chosen
 * shader and colour. Tiling is applied when ApplyTiling is called. The switcher acts at its start
 * and then compares the first material at each late update, switching again when something has
 * changed it.
 */
#include "game/core/scene/renderer_parts.h"

#include "game/core/scene/materials.h"
#include "object/type.h"

TYPE(RendererRatioToUV, "Vantor.Utilities.RendererRatioToUV") {
  type.Base<Component>();
  type.Field("TexturePropertyName", &RendererRatioToUV::TexturePropertyName);
  type.Field("UseScaleInsteadOfBounds", &RendererRatioToUV::UseScaleInsteadOfBounds);
  type.Method("ApplyTiling", &RendererRatioToUV::ApplyTiling);
}
TYPE(ShaderSwitcher, "Vantor.Utilities.ShaderSwitcher") {
  type.Base<Component>();
  type.Field("OriginalShaderName", &ShaderSwitcher::OriginalShaderName);
  type.Field("NewShaderName", &ShaderSwitcher::NewShaderName);
  type.Field("MainColor", &ShaderSwitcher::MainColor);
}
TYPE(EditorOnly, "Vantor.Utilities.EditorOnly") { type.Base<Component>(); }

void RendererRatioToUV::ApplyTiling() {
  const Ref<Renderer> renderer = GetComponent<Renderer>();
  if (TexturePropertyName.empty() || !renderer || renderer->Materials().empty()) return;
  const Vec3 size = UseScaleInsteadOfBounds ? OwnObject().Scale() : renderer->WorldBounds().Size();
  // The longer side keeps 1 and the shorter gets its share: 4 by 2 gives 1 and 0.5, 2 by 4 gives
  // 0.5 and 1. A size of zero both ways stays at 1 and 1, without a division by zero.
  Vec2 tiling(1);
  if (size.x > size.y) {
    tiling.y = size.y / size.x;
  } else if (size.y > 0) {
    tiling.x = size.x / size.y;
  }
  if (const Handle<Material>& material = renderer->OwnMaterials()[0]) {
    // The last two numbers are the offset, handed back unchanged.
    const Vec4 former = material->Tiling(TexturePropertyName);
    material->SetTiling(TexturePropertyName, tiling, {former.z, former.w});
  }
}

void ShaderSwitcher::OnStart() {
  _renderer = GetComponent<Renderer>();
  Switch();
}

void ShaderSwitcher::Switch() {
  const Handle<Shader> original = Shaders::Find(OriginalShaderName), wanted = Shaders::Find(NewShaderName);
  // Both must be found: an empty original would match materials without a shader, and an empty
  // replacement would take shaders away.
  if (original && wanted) ReplaceShader(OwnObject(), original, wanted);
  // After the shader, so that the search for "_Color" meets the new one.
  ChangeShaderMainColor(OwnObject(), MainColor);
}

// Watches this object's first material alone. Without a renderer or materials there is nothing to
// compare, and the switch runs each time.
void ShaderSwitcher::OnLateUpdate() {
  if (_renderer && !_renderer->Materials().empty()) {
    const Handle<Material>& shown = _renderer->Materials()[0];
    const Color color = shown ? shown->Get<Color>("_Color") : Color();
    const Vec4 away =
        Vec4(color.R, color.G, color.B, color.A) - Vec4(MainColor.R, MainColor.G, MainColor.B, MainColor.A);
    // Compared with a squared distance, so it allows about 0.00001 in colour; one channel off by
    // 0.001 gives 0.000001 and switches again.
    constexpr float SameColor = 9.9999994e-11f;
    if (shown && shown->GetShader() && shown->GetShader()->Name() == NewShaderName && glm::dot(away, away) < SameColor)
      return;
  }
  Switch();
}
