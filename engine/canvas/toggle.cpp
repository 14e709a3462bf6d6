#include "canvas/toggle.h"

#include <algorithm>

#include "object/type.h"

TYPE(ToggleGroup, "Vantor.Engine.ToggleGroup") {
  type.Base<Component>();
  type.Field("AllowNone", &ToggleGroup::AllowNone);
  type.Method("AllOff", &ToggleGroup::AllOff);
}
TYPE(Toggle, "Vantor.Engine.Toggle") {
  type.Base<Selectable>();
  type.Field("Mark", &Toggle::Mark);
  type.Field("Group", &Toggle::Group, &Toggle::SetGroup);
  type.Field("On", &Toggle::_isOn);
  type.Event("ValueChanged", &Toggle::ValueChanged);
  type.Method("SetOn", &Toggle::SetOn);
  type.Method("SetQuietly", &Toggle::SetQuietly);
  type.Method("SetGroup", &Toggle::SetGroup);
}

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
  std::vector<Ref<Toggle>> living;
  for (const Ref<Toggle>& toggle : _toggles)
    if (toggle) living.push_back(toggle);
  return living;
}

Ref<Toggle> ToggleGroup::Chosen() const {
  for (const Ref<Toggle>& toggle : _toggles)
    if (toggle && toggle->IsOn()) return toggle;
  return {};
}

void ToggleGroup::AllOff() {
  bool allowed = std::exchange(AllowNone, true);
  for (const Ref<Toggle>& toggle : Toggles())
    if (toggle) toggle->SetOn(false);
  AllowNone = allowed;
}

void Toggle::Set(bool on, bool tell) {
  if (on == _isOn) return;
  bool isInGroup = _group && IsActiveAndEnabled();
  if (!on && isInGroup && !_group->AllowNone) {
    // The last one stays on, unless another has just been chosen.
    auto toggles = _group->Toggles();
    if (std::none_of(toggles.begin(), toggles.end(), [&](auto& other) { return other != this && other->_isOn; }))
      return;
  }
  _isOn = on;
  Show(false);
  if (on && isInGroup)
    for (const Ref<Toggle>& other : _group->Toggles())
      if (other && other != this) other->Set(false, tell);
  if (tell) ValueChanged(_isOn);
}

void Toggle::SetOn(bool on) { Set(on, true); }
void Toggle::SetQuietly(bool on) { Set(on, false); }

void Toggle::SetGroup(Ref<ToggleGroup> group) {
  if (_group) std::erase(_group->_toggles, Ref<Toggle>(this));
  _group = group;
  if (!_group || !IsActiveAndEnabled()) return;
  bool isTaken = _isOn && _group->Chosen();
  _group->_toggles.emplace_back(this);
  if (isTaken) Set(false, true);
}

void Toggle::Show(bool instant) {
  constexpr float seconds = 0.1f;
  if (Mark) Mark->CrossFadeAlpha(_isOn ? 1 : 0, instant ? 0 : seconds, true);
}

void Toggle::OnEnabled() {
  Selectable::OnEnabled();
  Show(true);
  SetGroup(_group);
}

void Toggle::OnDisabled() {
  Selectable::OnDisabled();
  if (_group) std::erase(_group->_toggles, Ref<Toggle>(this));
}

void Toggle::OnPointerClick(const PointerPtr&) {
  if (IsActiveAndEnabled() && IsInteractable()) SetOn(!_isOn);
}
void Toggle::OnSubmit(const BasePtr&) {
  if (IsActiveAndEnabled() && IsInteractable()) SetOn(!_isOn);
}
