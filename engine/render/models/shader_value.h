#pragma once
// What a shader's property can hold.
#include <variant>

#include "assets/asset.h"
#include "object/maths.h"
#include "render/texture.h"

class Fingerprint;

struct ShaderValue {
  ShaderValue() = default;
  ShaderValue(std::convertible_to<float> auto number) : Held(float(number)) {}
  ShaderValue(const Color& color) : Held(Vec4(color.R, color.G, color.B, color.A)) {}
  ShaderValue(const Vec4& vector) : Held(vector) {}
  ShaderValue(Handle<Texture> texture) : Held(std::move(texture)) {}
  template <class T>
  requires std::derived_from<T, Texture> ShaderValue(const Handle<T>& texture) : Held(Handle<Texture>(texture)) {}
  ShaderValue(std::nullptr_t) : Held(Handle<Texture>()) {}  // no texture: the shader's default one

  // float, Color, Vec4 or Handle<Texture>; empty when it holds something else.
  template <class T>
  T Get() const;

  void Describe(Fingerprint& into) const;  // with the contents of a texture

  bool operator==(const ShaderValue&) const = default;
  std::variant<float, Vec4, Handle<Texture>> Held;
};
