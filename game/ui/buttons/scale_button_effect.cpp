/*
 * Sets one scale while the button is down and puts the scale of its rest back on release,
 * deselection, selection or disabling. Both scales are settled once, on waking.
 */
#include "game/ui/buttons/scale_button_effect.h"

#include "object/type.h"

TYPE(ScaleButtonEffect, "Vantor.VUI.ScaleButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("TransformToAffect", &ScaleButtonEffect::TransformToAffect);
  type.Field("DownScale", &ScaleButtonEffect::_downScale);
  type.Field("UseScaleByFactor", &ScaleButtonEffect::_useScaleByFactor);
  type.Field("ScaleByFactor", &ScaleButtonEffect::_scaleByFactor);
}

void ScaleButtonEffect::OnWake() {
  VUIButtonEffect::OnWake();
  if (!TransformToAffect) TransformToAffect = OwnObject();
  _initialScale = TransformToAffect->LocalScale();
  // Replaces the authored _downScale: a rest of 2 with a factor of 0.9 gives 1.8.
  if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
}

// A button that is hidden under the finger hears no release.
void ScaleButtonEffect::OnDisabled() {
  VUIButtonEffect::OnDisabled();
  // One that is not down is left alone, so a scale set by others stays.
  if (_isDown) Show(false);
}

void ScaleButtonEffect::Show(bool isDown) {
  _isDown = isDown;
  if (TransformToAffect) TransformToAffect->SetLocalScale(isDown ? _downScale : _initialScale);
}
