#pragma once
// UIToggleButton: is on or off, and looks it. ToggleButtonGroup leaves on the one that was tapped last.
//
//   "UIToggleButton": { "ButtonOnSpriteName": "hat_on", "ButtonOffSpriteName": "hat", "UIButtonID": 2 }
#include <memory>

#include "game/touch/widgets/ui_button.h"

class VantorAnimatedSprite;

class UIToggleButton : public BaseTouchable, public Vantor::TouchInput::IButton {
  DESCRIBED;

 public:
  Event<Ref<UIToggleButton>, ButtonComponentState> StateChanged;
  Event<bool> Toggled;  // with every change, whoever makes it

  int UIButtonID = 0;
  bool ButtonOn() const { return _buttonOn; }
  void SetButtonOn(bool isOn);
  void CancelButton();

  bool OnButtonDown() override;
  void OnButtonUp() override;
  void OnButtonFire() override;
  void OnButtonCancel() override;

 protected:
  void OnWake() override;
  void OnDisabled() override { EndPress(); }
  void OnDeactivated() override { EndPress(); }

 private:
  void ShowLook(bool isOn, bool withIcon);
  void Tell(ButtonComponentState state);
  void EndPress();

  bool _buttonOn = true;
  std::string _buttonOnSpriteName, _buttonOffSpriteName, _buttonOnIconSpriteName, _buttonOffIconSpriteName;
  int _buttonOnAnimationId = 0, _buttonOffAnimationId = 1;  // of an animated sprite
  Ref<VantorSprite> _sprite, _iconSprite;                   // no face: the one on its object or below
  bool _useButtonPressState = true;                         // looks on while it is pressed
  bool _switchIconOnButtonPress = false;                    // so does its icon
  Handle<AudioClip> _buttonFireSFX, _buttonIsDownSFX;       // when it goes on, and off
  TouchPriority _touchPriority = TouchPriority::Lowest;
  bool _swallowsTouches = true, _useMultiTouches = true;
  std::unique_ptr<ButtonComponent> _buttonCtrl;
  ButtonComponentState _state = ButtonComponentState::ButtonIdle;
};

class ToggleButtonGroup : public Subject, public IObserver {
  DESCRIBED;

 public:
  int Priority = 0;                // among groups, for whoever has several
  Event<int> ActiveButtonChanged;  // the UIButtonID of the one that was tapped; observers are told the same
  void SetActiveButton(int id);

  void OnNotify(ISubject& subject, const std::any& args) override;  // of its buttons

 protected:
  void OnWake() override;

 private:
  std::vector<Ref<UIToggleButton>> _toggleButtons;
};
