/*
 * Shows the switch through one ratio from 0 (off) to 1 (on), which sets both the knob's place and
 * the background's mix. Place sets the ratio at once, Slide lets a tween run it, and both end in
 * Show. OnWake notes the value and OnStart compares it, which settles whether the next change
 * slides.
 */
#include "game/ui/toggles/vui_toggle_switch.h"

#include <algorithm>

#include "game/core/values/colors.h"
#include "object/type.h"

TYPE(VUIToggleSwitch, "Vantor.VUI.VUIToggleSwitch") {
  type.Base<VUIToggle>();
  type.Field("Background", &VUIToggleSwitch::_background);
  type.Field("Foreground", &VUIToggleSwitch::_foreground);
  type.Field("OffPositionAnchor", &VUIToggleSwitch::_offPositionAnchor);
  type.Field("OnPositionAnchor", &VUIToggleSwitch::_onPositionAnchor);
  type.Field("StateIndicator", &VUIToggleSwitch::_stateIndicator);
  type.Field("EaseType", &VUIToggleSwitch::_easeType);
  type.Field("AnimationDuration", &VUIToggleSwitch::_animationDuration);
  type.Field("BackgroundColorActive", &VUIToggleSwitch::_backgroundColorActive);
  type.Field("BackgroundColorInactive", &VUIToggleSwitch::_backgroundColorInactive);
}

void VUIToggleSwitch::OnWake() {
  SetStyle(Style());
  _wasOnInAwake = IsOn();
  if (const auto group = GetComponent<ToggleGroup>()) group->AllowNone = true;
}

// Its value may have changed while it was hidden.
void VUIToggleSwitch::OnEnabled() {
  VUIToggle::OnEnabled();
  Place();
}

// A value unchanged since waking raises the flag, so the next change slides. A different one
// lowers it, so the next change is placed at once.
void VUIToggleSwitch::OnStart() { _isInitialized = IsOn() == _wasOnInAwake; }

void VUIToggleSwitch::OnValueChanged(bool) {
  if (std::exchange(_isInitialized, true)) return Slide();
  Place();
}

void VUIToggleSwitch::SetStyle(Handle<VUIStyleResource> style) {
  VUIToggle::SetStyle(style);
  if (!style || !ShouldStyleBackground()) return;
  _backgroundColorActive = style->ToggleSwitchColors.Normal;
  _backgroundColorInactive = style->ToggleSwitchColors.Disabled;
  if (_foreground) _foreground->SetTint(style->NeutralColor);
  if (_background) _background->SetTint(IsOn() ? _backgroundColorActive : _backgroundColorInactive);
}

// Reads the off colour, which is transparent black until data or SetStyle fills it, so the style
// has to come first.
void VUIToggleSwitch::DarkenHighlightedStates() {
  ColorBlock colors = Colors();
  colors.Highlighted = Darken(_backgroundColorInactive, 0.5f);
  colors.Selected = {0, 0, 0, 0};
  SetColors(colors);
}

void VUIToggleSwitch::Place() {
  _slide.Stop();
  Show(IsOn() ? 1 : 0);
}

void VUIToggleSwitch::Slide() {
  _slide.Stop();
  const float to = IsOn() ? 1 : 0;
  // Begins at the ratio now shown: turned off at 0.6, the knob goes from 0.6 to 0 without a jump
  // to 1.
  _slide = Tweens::Value(_ratio, to, _animationDuration, {this, &VUIToggleSwitch::Show}).With(_easeType);
}

void VUIToggleSwitch::Show(float ratio) {
  // An ease that overshoots is held here, so the knob stays between its anchors.
  _ratio = ratio = std::clamp(ratio, 0.0f, 1.0f);
  if (_background && ShouldStyleBackground())
    _background->SetTint(Mix(_backgroundColorInactive, _backgroundColorActive, ratio));
  if (_stateIndicator && _offPositionAnchor && _onPositionAnchor)
    _stateIndicator->SetPosition(glm::mix(_offPositionAnchor->Position(), _onPositionAnchor->Position(), ratio));
}
