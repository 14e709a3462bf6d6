#include "game/grownups/gate/age_gate_panel.h"
#include "game/ui/text/vui_text.h"
#include "input/event_system.h"
#include "object/type.h"

TYPE(AgeGateKeypadButton, "Vantor.AgeGates.UI.AgeGateKeypadButton") {
  type.Base<VUIButton>();
  type.Field("ButtonNumber", &AgeGateKeypadButton::_buttonNumber);
}
TYPE(AgeGateKeypad, "Vantor.AgeGates.UI.AgeGateKeypad") {
  type.Base<Component>();
  type.Field("Buttons", &AgeGateKeypad::_buttons);
  type.Field("OkButton", &AgeGateKeypad::_okButton);
  type.Field("ResetInputButton", &AgeGateKeypad::_resetInputButton);
}

namespace {
void SetShown(const Ref<VUIButton>& button, bool isShown) {
  if (button) button->OwnObject().SetActive(isShown);
}
}  // namespace

// The digits are those that the family reads.
void AgeGateKeypad::OnWake() {
  for (const Ref<VUIButton>& button : _buttons)
    if (const Ref<AgeGateKeypadButton> digit = button.As<AgeGateKeypadButton>(); digit && digit->Text())
      digit->Text()->SetLocalizationKey("AGEGATE_DIGIT_" + std::to_string(digit->ButtonNumber()));
}

void AgeGateKeypad::OnEnabled() {
  for (const Ref<VUIButton>& button : _buttons)
    if (button) button->Released.Add(this, &AgeGateKeypad::OnReleased);
  if (_okButton) _okButton->Released.Add(this, &AgeGateKeypad::OnOkReleased);
  if (_resetInputButton) _resetInputButton->Released.Add(this, &AgeGateKeypad::OnResetReleased);
}

void AgeGateKeypad::OnDisabled() {
  for (const Ref<VUIButton>& button : _buttons)
    if (button) button->Released.Remove(this, &AgeGateKeypad::OnReleased);
  if (_okButton) _okButton->Released.Remove(this, &AgeGateKeypad::OnOkReleased);
  if (_resetInputButton) _resetInputButton->Released.Remove(this, &AgeGateKeypad::OnResetReleased);
}

void AgeGateKeypad::OnReleased(Ref<IVUIButton> released) {
  const Ref<VUIButton> button = released.As<VUIButton>();
  const std::string text = button->Text() ? button->Text()->GetValue() : std::string();
  if (const Ref<AgeGateKeypadButton> digit = button.As<AgeGateKeypadButton>())
    return ButtonReleased(std::to_string(digit->ButtonNumber()), text);
  ButtonReleased(text, "");
}

std::vector<Ref<VUIButton>> AgeGateKeypad::PictureButtons() const {
  std::vector<Ref<VUIButton>> pictures;
  for (const Ref<VUIButton>& button : _buttons)
    if (button && button->OwnObject().IsActive() && !button.As<AgeGateKeypadButton>()) pictures.push_back(button);
  return pictures;
}

void AgeGateKeypad::SetEnableOkButton(bool isEnabled) { SetShown(_okButton, isEnabled); }
void AgeGateKeypad::SetEnableResetInputButton(bool isEnabled) { SetShown(_resetInputButton, isEnabled); }

void AgeGateKeypad::SetInteractable(bool isInteractable) {
  for (const Ref<VUIButton>& button : _buttons)
    if (button) button->SetInteractable(isInteractable);
  for (const Ref<VUIButton>& button : {_okButton, _resetInputButton})
    if (button) button->SetInteractable(isInteractable);
}

void AgeGateKeypad::PressButton(int buttonId) {
  if (buttonId >= 0 && buttonId < int(_buttons.size())) Press(_buttons[size_t(buttonId)]);
}

void AgeGateKeypad::Press(Ref<VUIButton> button) {
  if (!button || !button->IsActiveAndEnabled()) return;
  const Ref<SceneObject> object = button->OwnObject();
  button->Select();
  const PointerPtr event = std::make_shared<PointerEvent>();
  Send<IPointerEnter>(object, event);
  Send<IPointerDown>(object, event);
  Send<IPointerUp>(object, event);
  Send<IPointerExit>(object, event);
}

// A keyboard's keys answer, too, where digits are asked for.
void AgeGateKeypad::OnUpdate() {
  for (const char typed : std::string(Input::Typed()))
    if (typed >= '0' && typed <= '9') PressButton(typed - '0');
  const Ref<EventSystem> system = EventSystem::Current();
  const bool isChosen = system && system->Selected();  // by arrow keys: then Enter means that one
  if (Input::WentDown(Key::Enter) && !isChosen) Press(_okButton);
}
