#include "canvas/canvas_rect.h"
#include "device/host.h"
#include "object/type.h"
#include "render/screen.h"

// The rectangle beside it has another size on upright phones, as long as they are held so.
class UprightPhoneSize : public Component {
  DESCRIBED;

 protected:
  void OnWake() override { _otherwise = CanvasRect::Of(OwnObject()).SizeDelta(); }
  void OnEnabled() override {
    Host::Current().Device->DisplaysChanged.Add(this, &UprightPhoneSize::Apply);
    Apply();
  }
  void OnDisabled() override { Host::Current().Device->DisplaysChanged.Remove(this, &UprightPhoneSize::Apply); }

 private:
  void Apply() {
    constexpr float WidestPhone = 0.7f;  // by its height; tablets are broader
    const Vec2 screen = Screen::Size();
    CanvasRect::Of(OwnObject()).SetSizeDelta(screen.x < screen.y * WidestPhone ? _sizeDelta : _otherwise);
  }
  Vec2 _sizeDelta, _otherwise;
};

TYPE(UprightPhoneSize, "Vantor.UI.Components.UprightPhoneSize") {
  type.Base<Component>();
  type.Field("SizeDelta", &UprightPhoneSize::_sizeDelta);
}
