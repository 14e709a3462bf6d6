#include "game/stage_characters/character_menu.h"

#include "animation/animator.h"
#include "authored/authoring.h"
#include "canvas/graphic.h"
#include "game/characters/character_instance.h"
#include "game/stage_characters/beside_head.h"
#include "game/stage_characters/character_handler.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(CharacterMenu::AnimationParameters, "Vantor.VIX.Characters.UI.CharacterMenu.AnimationParameters") {
  type.Field("ShowAnimation", &CharacterMenu::AnimationParameters::ShowAnimation);
  type.Field("HideAnimation", &CharacterMenu::AnimationParameters::HideAnimation);
  type.Field("Clicked", &CharacterMenu::AnimationParameters::Clicked);
}
TYPE(CharacterMenu, "Vantor.VIX.Characters.UI.CharacterMenu") {
  type.Base<Component>();
  type.Field("AnimationParameters", &CharacterMenu::_animationParameters);
  type.Field("VUIButtons", &CharacterMenu::_vuiButtons);
  type.Field("RaycastImages", &CharacterMenu::_raycastImages);
  type.Field("VisibleDuration", &CharacterMenu::_visibleDuration).NonNegative();
  type.Field("Width", &CharacterMenu::_width).NonNegative();
  type.Field("Animator", &CharacterMenu::_animator);
  type.Field("Handler", &CharacterMenu::_handler);
  type.Method("Show", &CharacterMenu::Show);
  type.Method("Hide", &CharacterMenu::Hide);
  type.Method("SetActive", &CharacterMenu::SetActive);
  type.Method("CycleMenu", &CharacterMenu::CycleMenu);
  type.Method("TryShowUnique", &CharacterMenu::TryShowUnique);
  type.Method("SnapDisable", &CharacterMenu::SnapDisable);
  type.Method("OnCharacterEditorOpening", &CharacterMenu::OnCharacterEditorOpening);
  type.Method("OnCharacterEditorClosing", &CharacterMenu::OnCharacterEditorClosing);
  type.Method("OnDragEnded", &CharacterMenu::OnDragEnded);
  type.Authoring(&CharacterMenu::Author);
}

void CharacterMenu::Author(Authoring& authoring) {
  authoring.Default(_animator, GetComponent<::Animator>());
  authoring.Default(_handler, GetAbove<CharacterHandler>());
  authoring.Default(_vuiButtons, GetAllBelow<VUIButton>(Inactive::Include));
  authoring.Default(_raycastImages, GetAllBelow<Graphic>(Inactive::Include));
}

CharacterMenu::CharacterMenu() : _timer(this) { _timer.Completed.Add(this, &CharacterMenu::Hide); }

void CharacterMenu::OnWake() {
  _timer.SetDuration(_visibleDuration);
  Close();
}

void CharacterMenu::OnEnabled() {
  s_characterMenus.push_back(this);
  for (const Ref<VUIButton>& button : _vuiButtons) {
    if (!button) continue;
    button->Pressed.Add(this, &CharacterMenu::OnPressed);
    button->Released.Add(this, &CharacterMenu::OnReleased);
  }
  _isDeactivationQueued = false;
}

void CharacterMenu::OnDisabled() {
  std::erase(s_characterMenus, Ref<CharacterMenu>(this));
  for (const Ref<VUIButton>& button : _vuiButtons) {
    if (!button) continue;
    button->Pressed.Remove(this, &CharacterMenu::OnPressed);
    button->Released.Remove(this, &CharacterMenu::OnReleased);
  }
}

// The view glides, and the doll looks about.
void CharacterMenu::OnLateUpdate() {
  const Ref<ICharacterInstance> doll = _handler ? _handler->CharacterInstance() : nullptr;
  const Ref<Camera> camera = Camera::Main();
  if (!_isShowing || !doll || !camera) return;
  OwnObject().SetPosition(BesideHead(*doll, _width));
  OwnObject().SetRotation(camera->OwnObject().Rotation());
}

void CharacterMenu::SetButtons(bool isEnabled) {
  for (const Ref<VUIButton>& button : _vuiButtons) {
    if (!button) continue;
    button->SetEnabled(isEnabled);
    if (isEnabled) button->OwnObject().SetActive(true);
  }
  for (const Ref<Graphic>& image : _raycastImages)
    if (image) image->RaycastTarget = isEnabled;
}

void CharacterMenu::Animate(const std::string& trigger, const std::string& other) {
  if (!_animator) return;
  _animator->ResetTrigger(other);
  _animator->SetTrigger(trigger);
}

void CharacterMenu::Show() {
  if (!OwnObject().IsActive() || _isCharacterEditorOpen) return;
  _timer.Reset();
  _timer.Start();
  SetButtons(true);
  Animate(_animationParameters.ShowAnimation, _animationParameters.HideAnimation);
  _isShowing = true;
  Shown(this);
  HideOthers(this);
}

void CharacterMenu::Hide() {
  if (!_isShowing) return;
  SetButtons(false);
  Animate(_animationParameters.HideAnimation, _animationParameters.ShowAnimation);
  _timer.Stop();
  _isShowing = false;
  Hidden(this);
}

void CharacterMenu::HideOthers(Ref<CharacterMenu> menu) {
  const std::vector<Ref<CharacterMenu>> menus = s_characterMenus;
  for (const Ref<CharacterMenu>& other : menus)
    if (other && other != menu) other->Hide();
}

void CharacterMenu::TryShowUnique() {
  for (const Ref<CharacterMenu>& other : s_characterMenus)
    if (other != this && other->IsShowing()) return;
  Show();
}

void CharacterMenu::SetActive(bool isActive) {
  if (!isActive) {
    _isDeactivationQueued = _isShowing;
    _isShowing ? Hide() : OwnObject().SetActive(false);
    return;
  }
  OwnObject().SetActive(true);
  _isDeactivationQueued = false;
  if (!_isShowing) Close();
}

void CharacterMenu::Close() {
  SetButtons(false);
  for (const Ref<VUIButton>& button : _vuiButtons)
    if (button) button->OwnObject().SetActive(false);
}

void CharacterMenu::SnapDisable() {
  SetActive(false);
  if (_animator) _animator->ResetTrigger(_animationParameters.HideAnimation);
  OwnObject().SetActive(false);
}

void CharacterMenu::OnCharacterEditorOpening() {
  _isCharacterEditorOpen = true;
  Hide();
}

void CharacterMenu::OnPressed() {
  if (_animator) {
    _animator->ResetTrigger(_animationParameters.ShowAnimation);
    _animator->ResetTrigger(_animationParameters.HideAnimation);
    _animator->SetBool(_animationParameters.Clicked, true);
  }
  if (std::exchange(_isDeactivationQueued, false)) OwnObject().SetActive(false);
}

void CharacterMenu::OnReleased() {
  if (_animator) _animator->Play(_animationParameters.ShowAnimation, 0, 1);
  HideOthers(this);
}

void CharacterMenu::OnDragEnded() {
  if (_animator) _animator->SetBool(_animationParameters.Clicked, false);
}
