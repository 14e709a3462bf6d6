#pragma once

// Whatever makes a picture of its own, which may be smaller on a weak device: TextureFeature tells it.
class ITextureScaler {
 public:
  virtual ~ITextureScaler() = default;
  virtual void ScaleTexture(float scale) = 0;  // of its authored size
};
