// PackagedRenderTexture: a texture to draw into that data shares: a film or a camera fills it, a material shows it.
//
//   { "type": "PackagedRenderTexture", "Width": 320, "Height": 180 }
#include "object/type.h"
#include "render/texture.h"

class PackagedRenderTexture : public RenderTexture {
  DESCRIBED;

 protected:
  void OnLoaded() override { Resize(_pixelsWide, _pixelsHigh); }

 private:
  int32_t _pixelsWide = 256, _pixelsHigh = 256;
};

TYPE(PackagedRenderTexture, "Vantor.Cameras.PackagedRenderTexture") {
  type.Base<Texture>();
  type.Field("Width", &PackagedRenderTexture::_pixelsWide);
  type.Field("Height", &PackagedRenderTexture::_pixelsHigh);
}
