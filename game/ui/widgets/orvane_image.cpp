#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

namespace BuildInfo {
constexpr bool IsOrvane = false;  // the edition for a store's games programme
}

// Another picture in that edition.
class OrvaneImage : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    if (BuildInfo::IsOrvane && _image) _image->SetTexture(_texture);
  }

 private:
  Ref<VUIImage> _image;
  Handle<Texture> _texture;
};

TYPE(OrvaneImage, "Vantor.UI.Components.OrvaneImage") {
  type.Base<Component>();
  type.Field("Image", &OrvaneImage::_image);
  type.Field("Texture", &OrvaneImage::_texture);
}
