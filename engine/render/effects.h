#pragma once
// Changes to a camera's finished picture: components beside the camera.
#include <optional>

#include "assets/asset.h"
#include "render/camera.h"

class Material;

class Blur : public Component, public IImageEffect {
 public:
  int Shrink = 2;  // worked out at 1 / Shrink of the size
  int Passes = 2;
  float Radius = 3;  // pixels of the shrunken picture

  void Apply(RenderTexture& source, const DrawTarget& destination) override;

 private:
  DESCRIBED;
  Handle<Material> _material;
};

class PostProfile : public Asset {
 public:
  struct Effect {
    Effect() {}  // written out: Clang cannot make a defaulted one while the class around it is incomplete
    bool Active = true, Enabled = true;
    float Strength = 1;
  };
  std::optional<Effect> Bloom, AmbientOcclusion;
};

// Glow around bright things. Its profile's occlusion strengthens what is baked into the models.
class PostProcess : public Component, public IImageEffect {
 public:
  Handle<PostProfile> Profile;

  bool ChangesPicture() const override;
  void Apply(RenderTexture& source, const DrawTarget& destination) override;
  float Occlusion() const;  // 0: as baked

 private:
  DESCRIBED;
  Handle<Material> _bright, _blur, _add;
};
