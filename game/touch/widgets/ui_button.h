#pragma once
// UIButton: a push button that stands before a camera, like the things of a room. It takes its fingers from the
// TouchManager, and needs a collider.
//
//   button->ButtonFiredResponse.Add(this, &Drawer::OnHideButtonFired);
//   "wire": [{ "on": "Bell/UIButton.ButtonFiredResponse", "call": "Curtain/UIPanel.Toggle", "with": true }]
//
// Observers are told each of its states, and ask what it was: `if (_bell->IsFired(subject, args)) Open();`
//
// A finger may slide off and come back; it fires where it lifts, once for all fingers on it. Whatever takes the button
// away meanwhile ends the press: it is disabled, made inactive, or switched off with its object.
#include <memory>
#include <string>

#include "assets/asset_ref.h"
#include "game/touch/components/button_component.h"
#include "game/touch/widgets/base_touchable.h"
#include "object/event.h"
#include "scene/scenes.h"

class AudioClip;
class VantorSprite;

enum class ButtonComponentState { ButtonIdle = 0, ButtonDown = 1, ButtonUp = 2, ButtonCancel = 3, ButtonFire = 4 };
enum class UIButtonDirection { None = 0, Left = 1, Right = 2 };  // of a UIDirectionalButton

class UIButton : public BaseTouchable, public Vantor::TouchInput::IButton {
  DESCRIBED;

 public:
  // Each change of its state, after the response of the same name.
  Event<Ref<UIButton>, ButtonComponentState> StateChanged;
  Event<> ButtonDownResponse;  // again with each move of a finger on it
  Event<> ButtonUpResponse, ButtonFiredResponse, ButtonCancelResponse;

  int UIButtonID = 0;                                    // for whoever has several
  std::string ActionKey;                                 // of the flow, for buttons that trigger an action
  ButtonComponentState State() const { return _state; }  // idle, but while it tells of another one
  bool IsPressed() const { return _isPressed; }          // also while the finger has slid off

  void SetEnabled(bool isEnabled);  // a disabled one looks so, and refuses fingers
  void CancelButton();              // ends the press; its fingers are forgotten
  void SetTouchPriority(TouchPriority priority);
  void SetSwallowsTouches(bool swallows);
  void SetCancelThreshold(float pixels);  // from where the finger went down; 0: never too far

  void SwitchSprite(const std::string& name);
  void SwitchIconSprite(const std::string& name);

  bool IsFired(const ISubject& subject, const std::any& args) const;
  bool IsDown(const ISubject& subject, const std::any& args) const;
  bool IsUp(const ISubject& subject, const std::any& args) const;
  bool IsCanceled(const ISubject& subject, const std::any& args) const;
  void NotifyObservers(const std::any& args = {}) override;  // without anything else: of its state

  // As a finger does. Derived buttons call these first.
  bool OnButtonDown() override;
  void OnButtonUp() override;
  void OnButtonFire() override;
  void OnButtonCancel() override;

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDisabled() override { EndPress(); }
  void OnDeactivated() override { EndPress(); }

 private:
  struct SpriteNames {
    std::string Up, Down, Disabled;
  };
  void ShowRestingLook();
  void EndPress();
  void Change(ButtonComponentState state, const Event<>& response);
  void Tell(ButtonComponentState state);
  bool HasBecome(ButtonComponentState state, const ISubject& subject, const std::any& args) const;
  void Play(const Handle<AudioClip>& clip) const;
  void LogTap() const;
  void PutIcon(Vec3 offset);

  Ref<VantorSprite> _sprite, _iconSprite;  // no face: the first one on its object or below
  Ref<SceneObject> _iconObject;            // moved while it is pressed
  Vec3 _iconObjectDownOffset, _iconObjectInitialPosition;
  std::string _buttonUpSpriteName, _buttonDownSpriteName, _buttonDisableSpriteName;
  std::string _iconEnableSpriteName, _iconDisableSpriteName;
  Handle<AudioClip> _buttonDownSFX, _buttonFireSFX;
  bool _isPlaySFXOneShot = true, _muteSFX = false, _telemetryEnabled = false;

  TouchPriority _touchPriority = TouchPriority::Lowest;
  bool _swallowsTouches = true, _useMultiTouches = true, _cancelPreviousTouches = false;
  float _cancelThreshold = 0;
  std::unique_ptr<ButtonComponent> _buttonCtrl;  // from its wake on
  ButtonComponentState _state = ButtonComponentState::ButtonIdle, _lastState = ButtonComponentState::ButtonIdle;
  bool _isPressed = false;
};

// Triggers an action of the flow when it fires.
class ActionUIButton : public UIButton {
  DESCRIBED;

 public:
  void OnButtonFire() override;

 private:
  ::SceneMode _sceneMode = ::SceneMode::Add;  // how the next screen's scene comes
};
