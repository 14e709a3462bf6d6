/*
 * Paints a gradient into a texture and puts that texture on a copy of a renderer's first material.
 * The resource holds gradient, size and texture, and repaints when asked. The component asks once,
 * on waking, and keeps both the source material and its copy, so that being disabled can put the
 * source back.
 */
#include "game/core/scene/color_ramp.h"

#include <cmath>

#include "game/core/values/colors.h"
#include "object/type.h"

TYPE(ColorRampResource, "Vantor.Colors.ColorRampResource") {
  type.Base<Asset>();
  type.Field("Gradient", &ColorRampResource::_gradient);
  type.Field("TextureWidth", &ColorRampResource::_textureWidth);
  type.Field("TextureHeight", &ColorRampResource::_textureHeight);
}
TYPE(DynamicColorRamp, "Vantor.Colors.DynamicColorRamp") {
  type.Base<Component>();
  type.Field("Resource", &DynamicColorRamp::_resource);
  type.Field("TexturePropertyName", &DynamicColorRamp::_texturePropertyName);
  type.Field("Renderer", &DynamicColorRamp::_renderer);
}

void ColorRampResource::SetSize(int width, int height) {
  if (width < 1) throw RangeError("width");
  if (height < 1) throw RangeError("height");
  _textureWidth = width;
  _textureHeight = height;
}

// One row is painted and then repeated downwards, so colour depends on x alone. At width 256
// column 0 takes the gradient at 0, column 128 at 0.5 and the last at 255/256.
Handle<Texture> ColorRampResource::GetTexture() {
  if (_gradient.IsEmpty()) return {};
  // SetSize refuses sizes below 1, but the described fields can be filled without it, so the size
  // is held to at least 1 here too.
  const int width = std::max(_textureWidth, 1), height = std::max(_textureHeight, 1);
  if (!_texture || _texture->Width() != width || _texture->Height() != height) {
    _texture = Texture::Make(width, height, true);
    _texture->SetName(Name());
  }
  Picture picture{width, height, 4, {}};
  for (int x = 0; x < width; ++x) {
    const Color32 color = ToColor32(_gradient.At(float(x) / float(width)));
    picture.Pixels.insert(picture.Pixels.end(), {color.R, color.G, color.B, color.A});
  }
  // A copy, because inserting a vector's own range into itself is not allowed and growth would
  // move the pixels.
  const Bytes row = picture.Pixels;
  for (int y = 1; y < height; ++y) picture.Pixels.insert(picture.Pixels.end(), row.begin(), row.end());
  _texture->SetPicture(picture);
  return _texture;
}

void DynamicColorRamp::OnWake() {
  if (!_renderer) _renderer = GetComponent<Renderer>();
  if (!IsEnabled() || !_renderer || _texturePropertyName.empty() || _renderer->Materials().empty()) return;
  _sourceMaterial = _renderer->Materials()[0];
  if (!_sourceMaterial) return;
  // The ramp goes into a copy, so others that use the source material keep their look.
  _newMaterial = _sourceMaterial->Copy();
  ShowMaterial(_newMaterial);
  if (_newMaterial->Has(_texturePropertyName)) _newMaterial->Set(_texturePropertyName, GetTexture());
}

void DynamicColorRamp::OnDisabled() {
  if (_renderer && _sourceMaterial) ShowMaterial(_sourceMaterial);
  // With the source forgotten, a second call puts nothing back.
  _newMaterial = _sourceMaterial = nullptr;
}

void DynamicColorRamp::ShowMaterial(Handle<Material> material) const {
  std::vector<Handle<Material>> all = _renderer->Materials();
  if (all.empty()) return;
  all[0] = std::move(material);
  _renderer->SetMaterials(std::move(all));
}
