/*
 * Replaces one shader by another and sets the main colour at the start, then looks at the first
 * material late in each frame and does both again when either differs.
 */
#include "game/core/scene/shader_switcher.h"

#include "game/core/scene/materials.h"
#include "object/type.h"

TYPE(ShaderSwitcher, "Vantor.Utilities.ShaderSwitcher") {
  type.Base<Component>();
  type.Field("OriginalShaderName", &ShaderSwitcher::OriginalShaderName);
  type.Field("NewShaderName", &ShaderSwitcher::NewShaderName);
  type.Field("MainColor", &ShaderSwitcher::MainColor);
}

void ShaderSwitcher::OnStart() {
  _renderer = GetComponent<Renderer>();
  Switch();
}

void ShaderSwitcher::Switch() {
  const Handle<Shader> original = Shaders::Find(OriginalShaderName), wanted = Shaders::Find(NewShaderName);
  // If either shader is not found the shaders stay as they are, but the colour is still set.
  if (original && wanted) ReplaceShader(OwnObject(), original, wanted);
  ChangeShaderMainColor(OwnObject(), MainColor);
}

void ShaderSwitcher::OnLateUpdate() {
  if (_renderer && !_renderer->Materials().empty()) {
    const Handle<Material>& shown = _renderer->Materials()[0];
    const Color color = shown ? shown->Get<Color>("_Color") : Color();
    const Vec4 away =
        Vec4(color.R, color.G, color.B, color.A) - Vec4(MainColor.R, MainColor.G, MainColor.B, MainColor.A);
    // Compared with a squared distance, so colours less than about 0.00001 apart count as the
    // same.
    constexpr float SameColor = 9.9999994e-11f;
    if (shown && shown->GetShader() && shown->GetShader()->Name() == NewShaderName && glm::dot(away, away) < SameColor)
      return;
  }
  // Also reached when there is no renderer or material here, so the switch then runs every frame.
  Switch();
}
