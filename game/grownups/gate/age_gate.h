#pragma once
// AgeGate: runs one question on a gate's sheet: takes its keys, judges the answers, asks again, and tells the end.
//
//   gate->ChallengeType = AgeGateChallengeType::Shape;
//   gate->ResultReceived.Add(this, &AgeGateView::OnAgeGateResultReceived);
//   gate->ActivateChallenge();
//
// It stands on the gate's object, above the keypad, the labels and the panel.
#include <functional>
#include <memory>

#include "game/core/time/utilities_timer.h"
#include "game/grownups/gate/age_gate_panel.h"

class AgeGateConfiguration;
class VUIDropdown;

class AgeGate : public Component {
  DESCRIBED;

 public:
  Event<AgeGateChallengeResult> ResultReceived;

  AgeGateChallengeType ChallengeType = AgeGateChallengeType::Sequence;
  std::shared_ptr<const FlowParameters> ChallengeParameters;  // may be none
  Ref<IAgeGateChallengeObserver> ChallengeObserver;
  std::string LocalizedTitle;  // in place of the question's own
  bool SaveBirthYear = false, ShowResultMessage = true;

  std::function<void(AgeGateChallenge&)> ConfigureChallenge;  // before it is asked; may be none

  void ActivateChallenge();
  const AgeGateChallenge* Challenge() const { return _challenge.get(); }  // null before
  void ShowAnswer();                                                      // to testers; an access code stays secret
  void SetMaxRetryCount(int count) { _challenge->SetMaxRetryCount(count); }
  AgeGateChallengeResult Result() const { return _result; }
  const Handle<AgeGateConfiguration>& Configuration() const { return _configuration; }
  Ref<IAgeGateLabels> Labels() const { return _labels; }

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  virtual void OnChallengeSucceeded();
  virtual void OnButtonReleased(const std::string& value, const std::string& localizedValue);
  virtual void Backspace();

  void WatchFingers();
  bool IsDrummed() const;
  bool TakesAnswers() const;  // not while it shows how the last one was
  void AttemptChallenge(const std::string& input);
  void ClearUserInput();
  void ShowUserInput();
  const std::string& UserInput() const { return _userInput; }
  void Append(const std::string& value, const std::string& localizedValue);
  Ref<IAgeGateKeypad> Keypad() const { return _keypad; }

 private:
  std::unique_ptr<AgeGateChallenge> CreateChallenge() const;
  void InitializeChallenge();
  void OnOkButtonPressed() { AttemptChallenge(_userInput); }
  void OnDropdownConfirmPressed();
  void DisplayMessage(const char* key, std::function<void()> then);
  void End(AgeGateChallengeResult result, const char* message);

  Ref<VUIDropdown> _dropdown;
  Ref<VUIButton> _dropdownConfirm;
  Ref<VUIText> _debugPromptText;  // switched off
  float _messageDisplayDelayDuration = 1;

  Handle<AgeGateConfiguration> _configuration;
  Ref<IAgeGateKeypad> _keypad;
  Ref<IAgeGateLabels> _labels;
  Ref<IAgeGateViewUi> _ui;
  std::unique_ptr<AgeGateChallenge> _challenge;
  std::string _userInput, _localizedUserInput;
  AgeGateChallengeResult _result = AgeGateChallengeResult::Cancelled;
  double _lastTouched = 0;  // in real time; or when the question came
  double _restBefore = 0;   // seconds without a finger before the one that is down, or goes up
  Vantor::Utilities::Timer _waitTimer{0, true};
};
