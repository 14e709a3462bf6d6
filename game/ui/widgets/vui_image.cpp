#include "game/ui/widgets/vui_image.h"

#include "object/type.h"

TYPE(VUIImage, "Vantor.UI.Components.VUIImage") { type.Base<Image>(); }

void VUIImage::SetTexture(Handle<Texture> texture) {
  if (texture) SetPicture(Sprite::Make(texture, {0.5f, 0.5f}, 1));
}
