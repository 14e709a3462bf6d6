#include "game/grownups/gate/age_gate.h"

#include <algorithm>

#include "game/grownups/gate/age_gate_configuration.h"
#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/vui_dropdown.h"
#include "input/input.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(AgeGate, "Vantor.AgeGates.AgeGate") {
  type.Base<Component>();
  type.Field("Dropdown", &AgeGate::_dropdown);
  type.Field("DropdownConfirm", &AgeGate::_dropdownConfirm);
  type.Field("DebugPromptText", &AgeGate::_debugPromptText);
  type.Field("MessageDisplayDelayDuration", &AgeGate::_messageDisplayDelayDuration);
}

void AgeGate::OnWake() {
  _keypad = GetBelow<IAgeGateKeypad>(Inactive::Include);
  _labels = GetBelow<IAgeGateLabels>(Inactive::Include);
  _ui = GetBelow<IAgeGateViewUi>(Inactive::Include);
  _configuration = AgeGateInitializer::Configuration();  // an update changes it in place
}

void AgeGate::OnEnabled() {
  if (_keypad) {
    _keypad->ButtonReleased.Add(this, &AgeGate::OnButtonReleased);
    _keypad->OkButtonReleased.Add(this, &AgeGate::OnOkButtonPressed);
    _keypad->ResetInputButtonReleased.Add(this, &AgeGate::ClearUserInput);
  }
  if (_dropdown && _dropdownConfirm) _dropdownConfirm->Clicked.Add(this, &AgeGate::OnDropdownConfirmPressed);
}

void AgeGate::OnDisabled() {
  if (_keypad) {
    _keypad->ButtonReleased.Remove(this, &AgeGate::OnButtonReleased);
    _keypad->OkButtonReleased.Remove(this, &AgeGate::OnOkButtonPressed);
    _keypad->ResetInputButtonReleased.Remove(this, &AgeGate::ClearUserInput);
  }
  if (_dropdownConfirm) _dropdownConfirm->Clicked.Remove(this, &AgeGate::OnDropdownConfirmPressed);
}

void AgeGate::OnUpdate() {
  _waitTimer.Update();
  WatchFingers();
#ifdef DEVELOPMENT
  if (Input::WentDown(Key::Erase)) Backspace();
#endif
}

std::unique_ptr<AgeGateChallenge> AgeGate::CreateChallenge() const {
  static const FlowParameters s_none;
  const AgeGateChallenges::Setup setup{*_configuration, ChallengeParameters ? *ChallengeParameters : s_none,
                                       SaveBirthYear};
  try {
    return AgeGateChallenges::Make(ChallengeType, setup);
  } catch (const KeyNotFoundError& error) {  // a configuration asks for a question that its caller did not prepare
    Log::Error(error.what(), Ref<const Object>(this));
    return AgeGateChallenges::Make(AgeGateChallengeType::Sequence, setup);
  }
}

void AgeGate::ActivateChallenge() {
  _challenge = CreateChallenge();
  if (_challenge->MostKeys < 2) {  // who sees one picture knows the answer
    ChallengeType = AgeGateChallengeType::Sequence;
    _challenge = CreateChallenge();
  }
  if (ConfigureChallenge) ConfigureChallenge(*_challenge);
  if (_ui) {
    _ui->Enable(*_challenge);
    if (ChallengeType == AgeGateChallengeType::ExitShapeImage)
      _ui->SetShowExitGateESRBLogo(_configuration->ShowESRBLogoInExitGate());
  }
  InitializeChallenge();
}

void AgeGate::InitializeChallenge() {
  _lastTouched = Time::RealTime();
  _challenge->Reset(_ui ? _ui->KeyCount() : 0);
  if (_debugPromptText && ChallengeType != AgeGateChallengeType::AccessCode)
    _debugPromptText->SetValue(_challenge->Answer());
  if (_ui) {
    _ui->SetDetailedMessageActive(!LocalizedTitle.empty());
    _ui->Present(*_challenge);
  }
  if (_labels) {
    _labels->Set(AgeGateLabel::ChallengePrompt, _challenge->Prompt);
    _labels->Set(AgeGateLabel::Title, LocalizedTitle.empty() ? _challenge->Title : "");
    _labels->Set(AgeGateLabel::DetailedMessage, LocalizedTitle);
    _labels->Set(AgeGateLabel::TopTitle, _challenge->TopTitle);
    _labels->Set(AgeGateLabel::MiddleTitle, _challenge->MiddleTitle);
  }
  ClearUserInput();
  if (_keypad) {
    _keypad->SetEnableOkButton(_challenge->EnableOkButton);
    _keypad->SetEnableResetInputButton(_challenge->EnableResetInputButton);
    _keypad->SetInteractable(true);
  }
  if (ChallengeObserver) ChallengeObserver->OnChallengePresented(*this);
}

void AgeGate::ShowAnswer() {
  if (_debugPromptText && ChallengeType != AgeGateChallengeType::AccessCode)
    _debugPromptText->OwnObject().SetActive(true);
}

void AgeGate::OnButtonReleased(const std::string& value, const std::string& localizedValue) {
  const bool isFull =
      _challenge && _challenge->MaxInputLength >= 0 && int(_userInput.size()) >= _challenge->MaxInputLength;
  if (value.empty() || isFull || IsDrummed()) return;
  Append(value, localizedValue);
  if (_challenge && _challenge->ChallengeOnButtonPress) AttemptChallenge(_userInput);
}

// Among a few pictures, a child that drums on them would soon meet the right one. Who reads the question is slower.
bool AgeGate::IsDrummed() const {
  constexpr double Reading = 0.5;  // seconds; a grown-up who knows the question needs hardly more
  const AgeGateLayout layout = _challenge ? _challenge->Layout : AgeGateLayout::Digits;
  if (layout != AgeGateLayout::Shapes && layout != AgeGateLayout::Shirts) return false;
  const PointerButton& finger = Input::Primary();
  const bool isKey = !finger.Held && !finger.WentUp;
  return (isKey ? Time::RealTime() - _lastTouched : _restBefore) < Reading;
}

void AgeGate::WatchFingers() {
  const PointerButton& finger = Input::Primary();
  if (finger.WentDown) _restBefore = Time::RealTime() - _lastTouched;
  constexpr Key Keys[] = {Key::Enter, Key::Left, Key::Right, Key::Up, Key::Down};
  const bool hasKey = std::ranges::any_of(Keys, [](Key key) { return Input::WentDown(key); });
  if (finger.WentDown || finger.Held || finger.WentUp || hasKey) _lastTouched = Time::RealTime();
}

void AgeGate::Append(const std::string& value, const std::string& localizedValue) {
  _userInput += value;
  _localizedUserInput += localizedValue;
  ShowUserInput();
}

void AgeGate::ShowUserInput() {
  if (_labels) _labels->Set(AgeGateLabel::UserInput, _localizedUserInput.empty() ? _userInput : _localizedUserInput);
}

void AgeGate::ClearUserInput() {
  _userInput.clear();
  _localizedUserInput.clear();
  ShowUserInput();
}

void AgeGate::Backspace() {
  if (_userInput.empty()) return;
  _userInput.pop_back();
  while (!_localizedUserInput.empty() && (_localizedUserInput.back() & 0xC0) == 0x80) _localizedUserInput.pop_back();
  if (!_localizedUserInput.empty()) _localizedUserInput.pop_back();
  ShowUserInput();
}

void AgeGate::OnDropdownConfirmPressed() { AttemptChallenge(_dropdown->CurrentSelection()); }

// Its keys are locked then; lists and buttons of its own are not.
bool AgeGate::TakesAnswers() const {
  return _challenge && _result == AgeGateChallengeResult::Cancelled && !_waitTimer.IsStarted();
}

void AgeGate::AttemptChallenge(const std::string& input) {
  if (!TakesAnswers() || input.empty()) return;
  const std::string answer = _challenge->Answer();
  if (ChallengeObserver && (answer.empty() || answer.size() == input.size()))
    ChallengeObserver->OnChallengeAttempted(*this, input);
  const AgeGateChallengeResponse response = _challenge->Attempt(input);
  if (response == AgeGateChallengeResponse::None) return;
  if (_ui) _ui->ShowResponse(*_challenge, response);
  if (ChallengeObserver) ChallengeObserver->OnChallengeResponseReceived(*this, response);
  if (response == AgeGateChallengeResponse::Success) return OnChallengeSucceeded();
  if (response == AgeGateChallengeResponse::Fail) return End(AgeGateChallengeResult::Failed, "AGEGATE_FAIL");
  DisplayMessage(_challenge->HasAccepted(response) ? "AGEGATE_VALID" : "AGEGATE_TRY",
                 [this] { InitializeChallenge(); });
}

void AgeGate::OnChallengeSucceeded() { End(AgeGateChallengeResult::Success, "AGEGATE_VALID"); }

void AgeGate::End(AgeGateChallengeResult result, const char* message) {
  _result = result;
  DisplayMessage(message, [this] { ResultReceived(_result); });
}

void AgeGate::DisplayMessage(const char* key, std::function<void()> then) {
  if (_keypad) _keypad->SetInteractable(false);
  if (ShowResultMessage) {
    ClearUserInput();
    if (_labels) _labels->Set(AgeGateLabel::UserInput, AgeGateUtilities::GetLocalizedText(key, key));
  }
  _waitTimer.OnDone = std::move(then);
  const float delay = _challenge->MessageDisplayDelayDuration;
  _waitTimer.Start(delay == -1 ? _messageDisplayDelayDuration : delay);
}
