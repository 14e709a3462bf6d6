#include "game/ui/styles/vui_style_resource.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

// A grey picture that takes the style's colours.
class VUIGrayscaleImage : public VUIImage, public IVUIStylable {
 public:
  void SetStyle(Handle<VUIStyleResource> style) override;
};

TYPE(VUIGrayscaleImage, "Vantor.UI.Components.VUIGrayscaleImage") { type.Base<VUIImage>(); }

void VUIGrayscaleImage::SetStyle(Handle<VUIStyleResource> style) {
  if (style && style->GrayscaleMaterial()) SetMaterial(style->GrayscaleMaterial());
}
