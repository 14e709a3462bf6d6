#pragma once
// A switch whose knob slides between two places while its background changes colour.
#include "animation/tween.h"
#include "game/ui/toggles/vui_toggle.h"

class VUIToggleSwitch : public VUIToggle {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;
  bool ShouldStyleBackground() const { return VUIStyleResource::ShouldStyleBackground(ActiveStyleMask()); }
  void DarkenHighlightedStates();  // for remote controls, where the selected switch must stand out

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnValueChanged(bool isOn) override;

 private:
  void Place();
  void Slide();
  void Show(float ratio);  // 0: off, 1: on

  Ref<Graphic> _background, _foreground;
  Ref<SceneObject> _offPositionAnchor, _onPositionAnchor, _stateIndicator;  // the last is the knob
  Ease _easeType = Ease::InQuad;
  float _animationDuration = 0;
  Color _backgroundColorActive{0, 0, 0, 0}, _backgroundColorInactive{0, 0, 0, 0};
  bool _isInitialized = false, _wasOnInAwake = false;  // what changes before its first frame does not slide
  Tween _slide;
  float _ratio = 0;  // as it is shown
};
