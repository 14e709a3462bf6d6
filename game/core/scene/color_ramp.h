#pragma once
// Colour ramps: a gradient as a texture that a material reads from left to right.
#include <string>

#include "render/gradient.h"
#include "render/renderer.h"

class ColorRampResource : public Asset {
  DESCRIBED;

 public:
  const Gradient& GetGradient() const { return _gradient; }
  void SetGradient(Gradient gradient) { _gradient = std::move(gradient); }
  int Width() const { return _textureWidth; }
  int Height() const { return _textureHeight; }
  void SetSize(int width, int height);

  // Painted anew at each call, into the same texture while the size stays. Empty without a gradient.
  Handle<Texture> GetTexture();

 private:
  Gradient _gradient;
  int _textureWidth = 256, _textureHeight = 1;
  Handle<Texture> _texture;
};

// Shows a ramp on a renderer from the start. Switched off it gives the renderer its own material back; switching it on
// again changes nothing.
class DynamicColorRamp : public Component {
  DESCRIBED;

 public:
  const Handle<ColorRampResource>& Resource() const { return _resource; }
  Handle<Texture> GetTexture() const { return _resource ? _resource->GetTexture() : Handle<Texture>(); }

 protected:
  void OnWake() override;
  void OnDisabled() override;

 private:
  void ShowMaterial(Handle<Material> material) const;

  Handle<ColorRampResource> _resource;
  std::string _texturePropertyName = "_RampTex";
  Ref<Renderer> _renderer;
  Handle<Material> _newMaterial, _sourceMaterial;
};
