#include "data/text.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/user_info.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

// Asks everybody for their age, in up to three digits. Its check mark shines once that seems to be complete.
class MixedAudienceAgeGate : public AgeGate {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  void OnDestroyed() override;
  void OnChallengeSucceeded() override;
  void OnButtonReleased(const std::string& value, const std::string& localizedValue) override;
  void Backspace() override;

 private:
  static constexpr size_t s_longest = 3;
  void OnClearButtonReleased();
  void OnValidateButtonReleased() { AttemptChallenge(UserInput()); }
  void SetValidateButtonActive() { ShowCheckMark(_validatedCheckmark); }
  void ShowCheckMark(const Handle<Sprite>& sprite) {
    if (_validateButtonImage) _validateButtonImage->SetPicture(sprite);
  }

  Ref<VUIButton> _clearButton, _validateButton;
  Ref<VUIImage> _validateButtonImage;
  Handle<Sprite> _validatedCheckmark, _checkmark;
  Vantor::Utilities::Timer _validAgeTimer;
  bool _hasSucceededGate = false;
};

TYPE(MixedAudienceAgeGate, "Vantor.AgeGates.MixedAudienceAgeGate") {
  type.Base<AgeGate>();
  type.Field("ClearButton", &MixedAudienceAgeGate::_clearButton);
  type.Field("ValidateButton", &MixedAudienceAgeGate::_validateButton);
  type.Field("ValidateButtonImage", &MixedAudienceAgeGate::_validateButtonImage);
  type.Field("ValidatedCheckmark", &MixedAudienceAgeGate::_validatedCheckmark);
}

void MixedAudienceAgeGate::OnWake() {
  AgeGate::OnWake();
  if (_validateButtonImage) _checkmark = _validateButtonImage->Picture();
  _validAgeTimer.SetStartTime(Configuration()->AgeEnteredDelay);
  _validAgeTimer.OnDone = [this] { SetValidateButtonActive(); };
}

void MixedAudienceAgeGate::OnEnabled() {
  AgeGate::OnEnabled();
  if (_clearButton) _clearButton->Released.Add(this, &MixedAudienceAgeGate::OnClearButtonReleased);
  if (_validateButton) _validateButton->Released.Add(this, &MixedAudienceAgeGate::OnValidateButtonReleased);
}

void MixedAudienceAgeGate::OnDisabled() {
  AgeGate::OnDisabled();
  if (_clearButton) _clearButton->Released.Remove(this, &MixedAudienceAgeGate::OnClearButtonReleased);
  if (_validateButton) _validateButton->Released.Remove(this, &MixedAudienceAgeGate::OnValidateButtonReleased);
}

void MixedAudienceAgeGate::OnUpdate() {
  AgeGate::OnUpdate();
  _validAgeTimer.Update();
}

void MixedAudienceAgeGate::OnButtonReleased(const std::string& value, const std::string&) {
  if (value.empty() || UserInput().size() >= s_longest) return;
  Append(value, "");
  _validAgeTimer.Reset();
  if (UserInput().size() < s_longest) return _validAgeTimer.Start();
  Keypad()->SetInteractable(false);
  for (const Ref<VUIButton>& button : {_clearButton, _validateButton})  // which belong to it
    if (button) button->SetInteractable(true);
  SetValidateButtonActive();
}

void MixedAudienceAgeGate::Backspace() {
  if (!TakesAnswers()) return;
  AgeGate::Backspace();
  Keypad()->SetInteractable(true);
  if (UserInput().empty()) ShowCheckMark(_checkmark);
}

void MixedAudienceAgeGate::OnClearButtonReleased() {
  if (!TakesAnswers()) return;
  ClearUserInput();
  _validAgeTimer.Reset();
  ShowCheckMark(_checkmark);
  Keypad()->SetInteractable(true);
}

void MixedAudienceAgeGate::OnChallengeSucceeded() {
  const std::optional<double> age = ParseNumber(UserInput(), NumberStyle::Any);  // before the message takes its place
  _hasSucceededGate = age && *age > UserInfo::Instance().AdulthoodAge;
  AgeGate::OnChallengeSucceeded();
  SaveManager::Instance().Save("PASSED_MIXED_AUDIENCE_AGE_GATE", 1);
}

void MixedAudienceAgeGate::OnDestroyed() {
  AgeGate::OnDestroyed();
  VantorTelemetry::LogEvent("AgeGate.UserType", {{"result", _hasSucceededGate ? "True" : "False"}});
}
