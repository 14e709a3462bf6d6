#pragma once
// The canvas's own widgets as members of the kit, some with a little more.
#include "canvas/drop_down.h"
#include "canvas/scroll_view.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/styles/vui_style_resource.h"

class VUIImage : public Image, public IVUIElement {
 public:
  void SetTexture(Handle<Texture> texture);  // the whole of it; none changes nothing
};
class VUISliderHandle : public VUIImage {};
class VUIMask : public ShapeMask, public IVUIElement {};
class VUIRectMask2D : public RectMask, public IVUIElement {};
class VUIScrollRect : public ScrollView, public IVUIElement {};
class VUILayoutElement : public LayoutElement, public IVUIElement {};

class VUIDropdown : public DropDown, public IVUIElement {
 public:
  std::string CurrentSelection() const;  // its text
};

class VUISlider : public Slider, public IBeginDrag, public IEndDrag, public IVUIElement {
  DESCRIBED;

 public:
  Event<const PointerPtr&> DragStarted, DragEnded;
  Event<float> ValueUpdated;  // while it is enabled

  void SetHandleImage(Handle<Sprite> sprite) { Show(_handle, sprite); }
  void SetBackgroundImage(Handle<Sprite> sprite) { Show(_background, sprite); }
  void SetFillImage(Handle<Sprite> sprite) { Show(_fill, sprite); }

  void OnBeginDrag(const PointerPtr& event) override { DragStarted(event); }
  void OnEndDrag(const PointerPtr& event) override { DragEnded(event); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static void Show(Ref<Image> image, const Handle<Sprite>& sprite) {
    if (image && sprite) image->SetPicture(sprite);
  }
  void OnValueChanged(float value) { ValueUpdated(value); }
  Ref<Image> _background, _handle, _fill;
};

// Takes the style's background colour; switched off, its image goes with it.
class VUIBackground : public Component, public IVUIElement, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 protected:
  void OnWake() override;
  void OnEnabled() override { SetImageEnabled(true); }
  void OnDisabled() override { SetImageEnabled(false); }

 private:
  void SetImageEnabled(bool isEnabled);
  Handle<VUIStyleResource> _style;
};

// A grey picture that takes the style's colours.
class VUIGrayscaleImage : public VUIImage, public IVUIStylable {
 public:
  void SetStyle(Handle<VUIStyleResource> style) override;
};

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

// Shows one of several pictures, one after the other, round and round.
class SpriteSwapper : public Component {
  DESCRIBED;

 public:
  void Next() { Step(1); }
  void Previous() { Step(-1); }

 private:
  void Step(int by);
  Ref<Image> _image;
  std::vector<Handle<Sprite>> _sprites;
  int _index = 0;
};
