// Looks for the keys of a gate.
#include "game/ui/buttons/vui_button_effect.h"
#include "game/ui/widgets/vui_image.h"
#include "loop/time.h"
#include "object/type.h"

// A black picture turns grey under the finger; any other colour stays.
class PressedButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonPressed(IVUIButton&) override {
    if (!_vuiImage || _vuiImage->OwnColor() != s_black) return;
    _isHighlighted = true;
    _vuiImage->SetOwnColor(_highlightedColor);
  }
  void OnButtonReleased(IVUIButton&) override { Restore(); }
  void OnButtonDeselected(IVUIButton&) override { Restore(); }

 private:
  static constexpr Color s_black{0, 0, 0};
  void Restore() {
    if (std::exchange(_isHighlighted, false) && _vuiImage) _vuiImage->SetOwnColor(s_black);
  }
  Ref<VUIImage> _vuiImage;
  Color _highlightedColor{53 / 255.0f, 53 / 255.0f, 53 / 255.0f};
  bool _isHighlighted = false;
};

// Trembles while it is selected. It is off until its owner switches it on.
class ShakeButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnWake() override {
    VUIButtonEffect::OnWake();
    _initialPosition = OwnObject().LocalPosition();
    SetEnabled(false);
  }
  void OnButtonSelected(IVUIButton&) override { _shakeEnabled = true; }
  void OnButtonDeselected(IVUIButton&) override {
    _shakeEnabled = false;
    _shakeTimers = {};
    OwnObject().SetLocalPosition(_initialPosition);
  }
  void OnUpdate() override {
    if (!_shakeEnabled) return;
    _shakeTimers = glm::mod(_shakeTimers + Time::Delta() * _shakeMultiplier, glm::two_pi<float>());
    const Vec2 way = Vec2(std::cos(_shakeTimers.x), std::sin(_shakeTimers.y)) * _shakeDistance;
    OwnObject().SetLocalPosition(_initialPosition + Vec3(way, 0));
  }

 private:
  Vec2 _shakeDistance{2}, _shakeMultiplier{15}, _shakeTimers;
  Vec3 _initialPosition;
  bool _shakeEnabled = false;
};

TYPE(PressedButtonEffect, "Vantor.AgeGates.UI.PressedButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("VUIImage", &PressedButtonEffect::_vuiImage);
  type.Field("HighlightedColor", &PressedButtonEffect::_highlightedColor);
}
TYPE(ShakeButtonEffect, "Vantor.AgeGates.UI.ShakeButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("ShakeDistance", &ShakeButtonEffect::_shakeDistance);
  type.Field("ShakeMultiplier", &ShakeButtonEffect::_shakeMultiplier);
}
