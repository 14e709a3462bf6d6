#pragma once
// The canvas's slider as a widget of the kit, which also tells when a finger has it.
#include "canvas/scroll_bar.h"
#include "game/ui/widgets/vui_image.h"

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

class VUISliderHandle : public VUIImage {};  // the picture that a finger moves
