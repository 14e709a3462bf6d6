#include "render/frame/plain_materials.h"

#include <algorithm>

#include "loop/session.h"
#include "render/material.h"

namespace {
struct Made {
  Handle<Material> Copy, Grey, Sprite, Dot, Ribbon;
};
Made s_made;
const EnginePart s_plainMaterialsPart(
    PartOrder::Looks, [] {}, [] { s_made = {}; });

const Material& Once(Handle<Material>& material, std::string_view shader) {
  if (!material) material = Material::Make(shader);
  return *material;
}

Handle<Texture> SoftDot() {
  constexpr int size = 32;
  Picture dot{size, size, 4, Bytes(size * size * 4, 255)};
  for (int i = 0; i < size * size; ++i) {
    Vec2 way = (Vec2(i % size, i / size) + 0.5f) * (2.0f / size) - 1.0f;
    float inside = std::clamp(1.1f - glm::length(way), 0.0f, 1.0f);
    dot.Pixels[size_t(i) * 4 + 3] = uint8_t(255 * inside * inside * (3 - 2 * inside));
  }
  Handle<Texture> texture = Texture::Make(size, size, true);
  texture->SetPicture(dot);
  return texture;
}
}  // namespace

const Material& PlainMaterials::Copy() { return Once(s_made.Copy, "copy"); }
const Material& PlainMaterials::Sprite() { return Once(s_made.Sprite, "sprite"); }
const Material& PlainMaterials::Ribbon() { return Once(s_made.Ribbon, "particle"); }

const Material& PlainMaterials::Grey() {
  if (!s_made.Grey) {
    s_made.Grey = Material::Make("silhouette");
    s_made.Grey->Set("_Color", Color{0.6f, 0.6f, 0.6f, 1});
  }
  return *s_made.Grey;
}

const Material& PlainMaterials::Dot() {
  if (!s_made.Dot) {
    s_made.Dot = Material::Make("particle");
    s_made.Dot->Set("_MainTex", SoftDot());
  }
  return *s_made.Dot;
}
