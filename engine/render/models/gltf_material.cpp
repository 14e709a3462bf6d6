#include <algorithm>

#include "render/gltf_reader.h"

Handle<Material> MakeMaterial(const GltfMaterial& from, const std::function<Handle<Texture>(int picture)>& textures) {
  // By its name: what shines by itself, like the sky behind a window.
  bool isGlow = from.Name == "glow";
  Handle<Material> made = Material::Make(from.IsTransparent ? "glass" : isGlow ? "unlit" : "surface");
  made->SetName(from.Name);
  made->Set("_Color", from.Tint);
  // What was authored with a normal map is woven or felted; the smoother, the brighter its highlight.
  bool isSoft = from.Normals.Picture >= 0;
  made->Set("_Felt", isSoft ? 1.0f : 0.0f);
  made->Set("_Gloss", isSoft ? 0.0f : std::clamp(0.75f - from.Roughness * 1.1f, 0.0f, 0.6f));
  made->Set("_Cull", from.IsTwoSided ? 0.0f : 2.0f);
  auto set = [&](const char* name, const GltfTextureUse& use) {
    if (use.Picture < 0) return;
    made->Set(name, textures(use.Picture));
    made->SetTiling(name, Vec2(use.Tiling.x, use.Tiling.y), Vec2(use.Tiling.z, use.Tiling.w));
  };
  set("_MainTex", from.Texture);
  if (from.Name == "eyes") made->Set("_Gloss", 0.02f);  // the light in them is modelled
  if (isSoft) {
    set("_WeaveTex", from.Normals);
    made->SetKeyword("_WEAVE_ON", bool(made->Get<Handle<Texture>>("_WeaveTex")));
  }
  if (from.RoughnessTexture.Picture >= 0 || from.GlowTexture.Picture >= 0) {
    set("_RoughnessTex", from.RoughnessTexture);
    set("_GlowTex", from.GlowTexture);
    made->Set("_Gloss", 0.04f);
    made->SetKeyword("_FACE_ON", true);
  }
  made->Set("_Glow", from.Glow);
  return made;
}
