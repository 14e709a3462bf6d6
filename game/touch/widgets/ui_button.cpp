#include "game/touch/widgets/ui_button.h"

#include "game/audio_video/manager/audio_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "object/type.h"

TYPE(UIButton, "Vantor.UI.Components.UIButton") {
  type.Base<BaseTouchable>();
  type.Field("UIButtonID", &UIButton::UIButtonID);
  type.Field("ActionKey", &UIButton::ActionKey);
  type.Field("Sprite", &UIButton::_sprite);
  type.Field("IconSprite", &UIButton::_iconSprite);
  type.Field("IconObject", &UIButton::_iconObject);
  type.Field("IconObjectDownOffset", &UIButton::_iconObjectDownOffset);
  type.Field("ButtonUpSpriteName", &UIButton::_buttonUpSpriteName);
  type.Field("ButtonDownSpriteName", &UIButton::_buttonDownSpriteName);
  type.Field("ButtonDisableSpriteName", &UIButton::_buttonDisableSpriteName);
  type.Field("IconEnableSpriteName", &UIButton::_iconEnableSpriteName);
  type.Field("IconDisableSpriteName", &UIButton::_iconDisableSpriteName);
  type.Field("ButtonDownSFX", &UIButton::_buttonDownSFX);
  type.Field("ButtonFireSFX", &UIButton::_buttonFireSFX);
  type.Field("IsPlaySFXOneShot", &UIButton::_isPlaySFXOneShot);
  type.Field("MuteSFX", &UIButton::_muteSFX);
  type.Field("TelemetryEnabled", &UIButton::_telemetryEnabled);
  type.Field("TouchPriority", &UIButton::_touchPriority);
  type.Field("SwallowsTouches", &UIButton::_swallowsTouches);
  type.Field("UseMultiTouches", &UIButton::_useMultiTouches);
  type.Field("CancelPreviousTouches", &UIButton::_cancelPreviousTouches);
  type.Field("CancelThreshold", &UIButton::_cancelThreshold).NonNegative();
  type.Event("StateChanged", &UIButton::StateChanged);
  type.Event("ButtonDownResponse", &UIButton::ButtonDownResponse);
  type.Event("ButtonUpResponse", &UIButton::ButtonUpResponse);
  type.Event("ButtonFiredResponse", &UIButton::ButtonFiredResponse);
  type.Event("ButtonCancelResponse", &UIButton::ButtonCancelResponse);
  type.Method("SetEnabled", &UIButton::SetEnabled);
  type.Method("CancelButton", &UIButton::CancelButton);
}
TYPE(ButtonComponentState, "Vantor.TouchInput.Components.ButtonComponentState") {
  type.Member("ButtonIdle", ButtonComponentState::ButtonIdle);
  type.Member("ButtonDown", ButtonComponentState::ButtonDown);
  type.Member("ButtonUp", ButtonComponentState::ButtonUp);
  type.Member("ButtonCancel", ButtonComponentState::ButtonCancel);
  type.Member("ButtonFire", ButtonComponentState::ButtonFire);
}
TYPE(ActionUIButton, "Vantor.UI.Components.ActionUIButton") {
  type.Base<UIButton>();
  type.Field("SceneMode", &ActionUIButton::_sceneMode);
}

void UIButton::OnWake() {
  if (!_sprite) _sprite = GetBelow<VantorSprite>(Inactive::Include);
  ShowRestingLook();
  _buttonCtrl = std::make_unique<ButtonComponent>(*this);
  _buttonCtrl->CancelThreshold = _cancelThreshold;
  TouchHandler& handler = _buttonCtrl->GetTouchHandler();
  handler.SwallowsTouches = _swallowsTouches;
  handler.HandleMultipleTouch = _useMultiTouches;
  handler.ShouldCancelPreviousTouches = _cancelPreviousTouches;
  _buttonCtrl->RegisterTouchComponent(_touchPriority);
}

void UIButton::OnStart() {
  if (_iconObject) _iconObjectInitialPosition = _iconObject->LocalPosition();
}

void UIButton::SetEnabled(bool isEnabled) {
  Component::SetEnabled(isEnabled);
  ShowRestingLook();
}

void UIButton::SetTouchPriority(TouchPriority priority) {
  _touchPriority = priority;
  if (_buttonCtrl) _buttonCtrl->GetTouchHandler().Priority = priority;
}
void UIButton::SetSwallowsTouches(bool swallows) {
  _swallowsTouches = swallows;
  if (_buttonCtrl) _buttonCtrl->GetTouchHandler().SwallowsTouches = swallows;
}
void UIButton::SetCancelThreshold(float pixels) {
  _cancelThreshold = pixels;
  if (_buttonCtrl) _buttonCtrl->CancelThreshold = pixels;
}

void UIButton::SwitchSprite(const std::string& name) {
  if (_sprite && !name.empty()) _sprite->SwitchSprite(name);
}
void UIButton::SwitchIconSprite(const std::string& name) {
  if (_iconSprite && !name.empty()) _iconSprite->SwitchSprite(name);
}

void UIButton::ShowRestingLook() {
  SwitchSprite(IsEnabled() ? _buttonUpSpriteName : _buttonDisableSpriteName);
  SwitchIconSprite(IsEnabled() ? _iconEnableSpriteName : _iconDisableSpriteName);
}

void UIButton::PutIcon(Vec3 offset) {
  if (_iconObject) _iconObject->SetLocalPosition(_iconObjectInitialPosition + offset);
}

void UIButton::Play(const Handle<AudioClip>& clip) const {
  if (clip && !_muteSFX) AudioManager::Instance().PlayUISFX(clip, _isPlaySFXOneShot);
}

bool UIButton::OnButtonDown() {
  if (!IsActive() || !IsActiveAndEnabled()) return false;
  if (!std::exchange(_isPressed, true)) Play(_buttonDownSFX);
  SwitchSprite(_buttonDownSpriteName);
  PutIcon(_iconObjectDownOffset);
  const bool isNews = std::exchange(_lastState, ButtonComponentState::ButtonDown) != ButtonComponentState::ButtonDown;
  ButtonDownResponse();
  if (isNews && _isPressed) Tell(ButtonComponentState::ButtonDown);
  return _isPressed;  // whoever heard of it may have ended the press
}

void UIButton::OnButtonUp() {
  ShowRestingLook();
  PutIcon({});
  Change(ButtonComponentState::ButtonUp, ButtonUpResponse);
}

void UIButton::OnButtonFire() {
  _isPressed = false;
  ShowRestingLook();
  PutIcon({});
  Play(_buttonFireSFX);
  if (_telemetryEnabled) LogTap();
  _lastState = ButtonComponentState::ButtonIdle;  // without a finger it may fire twice running
  Change(ButtonComponentState::ButtonFire, ButtonFiredResponse);
}

void UIButton::OnButtonCancel() {
  if (!std::exchange(_isPressed, false)) return;
  ShowRestingLook();
  PutIcon({});
  Change(ButtonComponentState::ButtonCancel, ButtonCancelResponse);
}

void UIButton::Change(ButtonComponentState state, const Event<>& response) {
  if (std::exchange(_lastState, state) == state) return;
  response();
  Tell(state);
}

void UIButton::Tell(ButtonComponentState state) {
  _state = state;
  StateChanged(this, state);
  _state = state;  // whoever heard of it may have changed it again, and told of that
  NotifyObservers();
}

void UIButton::NotifyObservers(const std::any& args) {
  if (args.has_value() && args.type() != typeid(ButtonComponentState)) return BaseTouchable::NotifyObservers(args);
  BaseTouchable::NotifyObservers(_state);
  _state = ButtonComponentState::ButtonIdle;
}

bool UIButton::HasBecome(ButtonComponentState state, const ISubject& subject, const std::any& args) const {
  const auto* told = std::any_cast<ButtonComponentState>(&args);
  return &subject == static_cast<const ISubject*>(this) && told && *told == state;
}
bool UIButton::IsFired(const ISubject& subject, const std::any& args) const {
  return HasBecome(ButtonComponentState::ButtonFire, subject, args);
}
bool UIButton::IsDown(const ISubject& subject, const std::any& args) const {
  return HasBecome(ButtonComponentState::ButtonDown, subject, args);
}
bool UIButton::IsUp(const ISubject& subject, const std::any& args) const {
  return HasBecome(ButtonComponentState::ButtonUp, subject, args);
}
bool UIButton::IsCanceled(const ISubject& subject, const std::any& args) const {
  return HasBecome(ButtonComponentState::ButtonCancel, subject, args);
}

void UIButton::CancelButton() {
  if (_buttonCtrl) _buttonCtrl->GetTouchHandler().CancelAllTouches();
  OnButtonCancel();
}

void UIButton::EndPress() {
  if (_isPressed) CancelButton();
}

void UIButton::LogTap() const {
  const std::string context =
      VantorTelemetry::GetFullContext().empty() ? "" : VantorTelemetry::GetCurrentContext()->ContextName + '.';
  VantorTelemetry::LogEvent(context + OwnObject().Name() + "_Tapped");
}

void ActionUIButton::OnButtonFire() {
  UIButton::OnButtonFire();
  if (!ActionKey.empty()) FlowManager::Instance().TriggerAction(ActionKey, {}, {}, _sceneMode);
}
