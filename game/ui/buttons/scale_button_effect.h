#pragma once
#include "game/ui/buttons/vui_button_effect.h"

// Makes the button smaller under the finger.
class ScaleButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  Ref<SceneObject> TransformToAffect;  // none: its own object

 protected:
  void OnWake() override;
  void OnDisabled() override;
  void OnButtonDeselected(IVUIButton& button) override { Show(false); }
  void OnButtonPressed(IVUIButton& button) override { Show(true); }
  void OnButtonReleased(IVUIButton& button) override { Show(false); }
  void OnButtonSelected(IVUIButton& button) override { Show(false); }

 private:
  void Show(bool isDown);
  bool _isDown = false;
  Vec3 _downScale{1}, _initialScale{1};
  bool _useScaleByFactor = false;  // then the scale under the finger is that of its rest, times the factor
  float _scaleByFactor = 1;
};
