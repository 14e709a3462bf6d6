#include "game/touch/widgets/ui_toggle_button.h"

#include "game/audio_video/manager/audio_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/visuals/sprites/vantor_animated_sprite.h"
#include "object/type.h"

// Its object is there while there is a network.
class ToggleInternet : public Component {
 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void OnReachabilityChanged(bool isReachable) { OwnObject().SetActive(isReachable); }
};

TYPE(UIToggleButton, "Vantor.UI.Components.UIToggleButton") {
  type.Base<BaseTouchable>();
  type.Field("UIButtonID", &UIToggleButton::UIButtonID);
  type.Field("ButtonOn", &UIToggleButton::_buttonOn);
  type.Field("ButtonOnSpriteName", &UIToggleButton::_buttonOnSpriteName);
  type.Field("ButtonOffSpriteName", &UIToggleButton::_buttonOffSpriteName);
  type.Field("ButtonOnIconSpriteName", &UIToggleButton::_buttonOnIconSpriteName);
  type.Field("ButtonOffIconSpriteName", &UIToggleButton::_buttonOffIconSpriteName);
  type.Field("ButtonOnAnimationId", &UIToggleButton::_buttonOnAnimationId);
  type.Field("ButtonOffAnimationId", &UIToggleButton::_buttonOffAnimationId);
  type.Field("Sprite", &UIToggleButton::_sprite);
  type.Field("IconSprite", &UIToggleButton::_iconSprite);
  type.Field("UseButtonPressState", &UIToggleButton::_useButtonPressState);
  type.Field("SwitchIconOnButtonPress", &UIToggleButton::_switchIconOnButtonPress);
  type.Field("ButtonFireSFX", &UIToggleButton::_buttonFireSFX);
  type.Field("ButtonIsDownSFX", &UIToggleButton::_buttonIsDownSFX);
  type.Field("TouchPriority", &UIToggleButton::_touchPriority);
  type.Field("SwallowsTouches", &UIToggleButton::_swallowsTouches);
  type.Field("UseMultiTouches", &UIToggleButton::_useMultiTouches);
  type.Event("Toggled", &UIToggleButton::Toggled);
  type.Method("SetButtonOn", &UIToggleButton::SetButtonOn);
}
TYPE(ToggleButtonGroup, "Vantor.UI.Components.ToggleButtonGroup") {
  type.Base<Subject>();
  type.Field("ToggleButtons", &ToggleButtonGroup::_toggleButtons);
  type.Field("Priority", &ToggleButtonGroup::Priority);
  type.Event("ActiveButtonChanged", &ToggleButtonGroup::ActiveButtonChanged);
  type.Method("SetActiveButton", &ToggleButtonGroup::SetActiveButton);
}
TYPE(ToggleInternet, "ToggleInternet") { type.Base<Component>(); }

void UIToggleButton::OnWake() {
  if (!_sprite) _sprite = GetBelow<VantorSprite>(Inactive::Include);
  _buttonCtrl = std::make_unique<ButtonComponent>(*this);
  _buttonCtrl->GetTouchHandler().SwallowsTouches = _swallowsTouches;
  _buttonCtrl->GetTouchHandler().HandleMultipleTouch = _useMultiTouches;
  _buttonCtrl->RegisterTouchComponent(_touchPriority);
  ShowLook(_buttonOn, true);
}

void UIToggleButton::SetButtonOn(bool isOn) {
  const bool isNews = std::exchange(_buttonOn, isOn) != isOn;
  ShowLook(isOn, true);
  if (isNews) Toggled(isOn);
}

void UIToggleButton::ShowLook(bool isOn, bool withIcon) {
  const std::string &face = isOn ? _buttonOnSpriteName : _buttonOffSpriteName,
                    &icon = isOn ? _buttonOnIconSpriteName : _buttonOffIconSpriteName;
  if (const Ref<VantorAnimatedSprite> animated = _sprite.As<VantorAnimatedSprite>()) {
    animated->Play(isOn ? _buttonOnAnimationId : _buttonOffAnimationId);
  } else if (_sprite && !face.empty()) {
    _sprite->SwitchSprite(face);
  }
  if (withIcon && _iconSprite && !icon.empty()) _iconSprite->SwitchSprite(icon);
}

bool UIToggleButton::OnButtonDown() {
  if (!IsActive() || !IsActiveAndEnabled()) return false;
  IsTouchLocked = true;
  if (std::exchange(_state, ButtonComponentState::ButtonDown) == ButtonComponentState::ButtonDown) return true;
  if (_useButtonPressState && !_buttonOn) ShowLook(true, _switchIconOnButtonPress);
  Tell(ButtonComponentState::ButtonDown);
  return IsTouchLocked;
}

void UIToggleButton::OnButtonUp() {
  if (std::exchange(_state, ButtonComponentState::ButtonUp) == ButtonComponentState::ButtonUp) return;
  if (_useButtonPressState && !_buttonOn) ShowLook(false, _switchIconOnButtonPress);
  Tell(ButtonComponentState::ButtonUp);
}

void UIToggleButton::Tell(ButtonComponentState state) {
  _state = state;
  StateChanged(this, state);
  NotifyObservers(state);
}

void UIToggleButton::OnButtonFire() {
  IsTouchLocked = false;
  if (const Handle<AudioClip>& clip = _buttonOn ? _buttonIsDownSFX : _buttonFireSFX)
    AudioManager::Instance().PlayUISFX(clip);
  SetButtonOn(!_buttonOn);
  Tell(ButtonComponentState::ButtonFire);
}

void UIToggleButton::OnButtonCancel() {
  if (!std::exchange(IsTouchLocked, false)) return;
  if (_useButtonPressState && !_buttonOn) ShowLook(false, _switchIconOnButtonPress);
  Tell(ButtonComponentState::ButtonCancel);
}

void UIToggleButton::CancelButton() {
  if (_buttonCtrl) _buttonCtrl->GetTouchHandler().CancelAllTouches();
  OnButtonCancel();
}

void UIToggleButton::EndPress() {
  if (IsTouchLocked) CancelButton();
}

void ToggleButtonGroup::OnWake() {
  for (const Ref<UIToggleButton>& button : _toggleButtons)
    if (button) button->RegisterObserver(Ref<IObserver>(this));
}

void ToggleButtonGroup::OnNotify(ISubject& subject, const std::any& args) {
  const auto* button = dynamic_cast<UIToggleButton*>(&subject);
  const auto* state = std::any_cast<ButtonComponentState>(&args);
  if (!button || !state || *state != ButtonComponentState::ButtonFire) return;
  const int id = button->UIButtonID;
  SetActiveButton(id);
  ActiveButtonChanged(id);
  NotifyObservers(id);
}

void ToggleButtonGroup::SetActiveButton(int id) {
  for (const Ref<UIToggleButton>& button : _toggleButtons)
    if (button) button->SetButtonOn(button->UIButtonID == id);
}

void ToggleInternet::OnWake() {
  if (VantorInternetReachability::IsInstanceNull()) return;
  VantorInternetReachability& reachability = VantorInternetReachability::Instance();
  reachability.ReachabilityChanged.Add(this, &ToggleInternet::OnReachabilityChanged);
  OnReachabilityChanged(reachability.IsInternetReachable());
}

void ToggleInternet::OnDestroyed() {
  if (!VantorInternetReachability::IsInstanceNull())
    VantorInternetReachability::Instance().ReachabilityChanged.RemoveAll(this);
}
