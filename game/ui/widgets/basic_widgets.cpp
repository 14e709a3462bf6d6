/*
 * Describes the kit's basic widgets to the type system and holds the few methods they add to the
 * canvas's own. The slider passes its value changes on while it is enabled, the stylable widgets
 * take a colour or material from a style, and the swapper steps round a list of sprites. Null
 * styles, textures and sprites leave the present look as it is.
 */
#include "game/ui/widgets/basic_widgets.h"

#include "object/type.h"

TYPE(VUIImage, "Vantor.UI.Components.VUIImage") { type.Base<Image>(); }
TYPE(VUISliderHandle, "Vantor.UI.Components.VUISliderHandle") { type.Base<VUIImage>(); }
TYPE(VUIMask, "Vantor.UI.Components.VUIMask") { type.Base<ShapeMask>(); }
TYPE(VUIRectMask2D, "Vantor.UI.Components.VUIRectMask2D") { type.Base<RectMask>(); }
TYPE(VUIScrollRect, "Vantor.UI.Components.VUIScrollRect") { type.Base<ScrollView>(); }
TYPE(VUILayoutElement, "Vantor.UI.Components.VUILayoutElement") { type.Base<LayoutElement>(); }
TYPE(VUIDropdown, "Vantor.UI.Components.VUIDropdown") { type.Base<DropDown>(); }
TYPE(VUISlider, "Vantor.UI.Components.VUISlider") {
  type.Base<Slider>();
  type.Field("Background", &VUISlider::_background);
  type.Field("Handle", &VUISlider::_handle);
  type.Field("FillImage", &VUISlider::_fill);
  type.Event("DragStarted", &VUISlider::DragStarted);
  type.Event("DragEnded", &VUISlider::DragEnded);
  type.Event("ValueUpdated", &VUISlider::ValueUpdated);
}
TYPE(VUIBackground, "Vantor.UI.Components.VUIBackground") {
  type.Base<Component>();
  type.Field("Style", &VUIBackground::_style);
}
TYPE(VUIGrayscaleImage, "Vantor.UI.Components.VUIGrayscaleImage") { type.Base<VUIImage>(); }
TYPE(OrvaneImage, "Vantor.UI.Components.OrvaneImage") {
  type.Base<Component>();
  type.Field("Image", &OrvaneImage::_image);
  type.Field("Texture", &OrvaneImage::_texture);
}
TYPE(SpriteSwapper, "Vantor.UI.Components.SpriteSwapper") {
  type.Base<Component>();
  type.Field("Image", &SpriteSwapper::_image);
  type.Field("Sprites", &SpriteSwapper::_sprites);
  type.Field("Index", &SpriteSwapper::_index);
  type.Method("Next", &SpriteSwapper::Next);
  type.Method("Previous", &SpriteSwapper::Previous);
}

void VUIImage::SetTexture(Handle<Texture> texture) {
  if (texture) SetPicture(Sprite::Make(texture, {0.5f, 0.5f}, 1));
}

std::string VUIDropdown::CurrentSelection() const {
  // A negative value becomes a huge number in the cast, so -1 fails the comparison as an index
  // past the end does, and both give an empty text.
  return size_t(Value()) < Options().size() ? Options()[size_t(Value())] : std::string();
}

void VUISlider::OnEnabled() {
  Slider::OnEnabled();
  // Paired with the removal in OnDisabled; without that, each enabling would add another listener
  // and ValueUpdated would be told several times.
  ValueChanged.Add(this, &VUISlider::OnValueChanged);
}

void VUISlider::OnDisabled() {
  Slider::OnDisabled();
  ValueChanged.Remove(this, &VUISlider::OnValueChanged);
}

// Applies the style that came from data; with none, the image keeps its own colour.
void VUIBackground::OnWake() { SetStyle(_style); }

void VUIBackground::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  _style = style;
  if (const Ref<Image> image = GetComponent<Image>()) image->SetOwnColor(style->BackgroundColor);
}

void VUIBackground::SetImageEnabled(bool isEnabled) {
  if (const Ref<Image> image = GetComponent<Image>()) image->SetEnabled(isEnabled);
}

void VUIGrayscaleImage::SetStyle(Handle<VUIStyleResource> style) {
  // A style without a grey material leaves the present one in place.
  if (style && style->GrayscaleMaterial()) SetMaterial(style->GrayscaleMaterial());
}

void SpriteSwapper::Step(int by) {
  // An empty list would make the remainder below divide by zero.
  if (_sprites.empty()) return;
  const int count = int(_sprites.size());
  // The remainder of a negative number is negative in C++, so the count is added. With three
  // sprites, going back from 0 gives -1, then 2, and going on from 2 gives 0.
  _index = ((_index + by) % count + count) % count;
  // The index moves on even if its sprite is null; the old picture then stays.
  if (_image && _sprites[size_t(_index)]) _image->SetPicture(_sprites[size_t(_index)]);
}
