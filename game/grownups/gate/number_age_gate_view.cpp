#include "game/grownups/gate/number_age_gate_view.h"

#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/typed_challenges.h"
#include "game/touch/widgets/ui_button.h"
#include "object/type.h"
#include "text/world_text.h"

// Answers with the numbers of its buttons.
class LegacyAgeGateKeypad : public Component, public IAgeGateKeypad {
  DESCRIBED;

 public:
  void SetEnableOkButton(bool) override {}
  void SetEnableResetInputButton(bool) override {}
  void SetInteractable(bool isInteractable) override {
    for (const Ref<UIButton>& button : _uiButtons)
      if (button) button->SetEnabled(isInteractable);
  }

 protected:
  void OnWake() override {
    for (const Ref<UIButton>& button : _uiButtons)
      if (button) button->StateChanged.Add(this, &LegacyAgeGateKeypad::OnStateChanged);
  }

 private:
  void OnStateChanged(Ref<UIButton> button, ButtonComponentState state) {
    if (state == ButtonComponentState::ButtonFire) ButtonReleased(std::to_string(button->UIButtonID), "");
  }
  std::vector<Ref<UIButton>> _uiButtons;
};

class LegacyAgeGateLabels : public Component, public IAgeGateLabels {
  DESCRIBED;

 public:
  std::string Get(AgeGateLabel label) const override {
    const Ref<WorldText> text = Of(label);
    return text ? text->Text() : std::string();
  }
  void Set(AgeGateLabel label, const std::string& value) override {
    const Ref<WorldText> text = Of(label);
    if (!text) return;
    text->OwnObject().SetActive(!value.empty());
    text->SetText(value);
  }

 private:
  Ref<WorldText> Of(AgeGateLabel label) const {
    switch (label) {
      case AgeGateLabel::ChallengePrompt: return _challengePromptText;
      case AgeGateLabel::Title: return _titleText;
      case AgeGateLabel::UserInput: return _userInputText;
      case AgeGateLabel::DetailedMessage: return _detailedMessage;
      default: return {};
    }
  }
  Ref<WorldText> _challengePromptText, _titleText, _userInputText, _detailedMessage;
};

class LegacyAgeGateViewUi : public AgeGateSheet<UIButton> {
  DESCRIBED;

 protected:
  void OnWake() override {
    for (const Ref<UIButton>& button : {_closeButton, _fullScreenCloseButton})
      if (button) button->ButtonFiredResponse.Add(this, [this] { CloseButtonAction(); });
  }
};

TYPE(LegacyAgeGateKeypad, "Vantor.AgeGates.Legacy.UI.LegacyAgeGateKeypad") {
  type.Base<Component>();
  type.Field("Buttons", &LegacyAgeGateKeypad::_uiButtons);
}
TYPE(LegacyAgeGateLabels, "Vantor.AgeGates.Legacy.UI.LegacyAgeGateLabels") {
  type.Base<Component>();
  type.Field("ChallengePromptText", &LegacyAgeGateLabels::_challengePromptText);
  type.Field("TitleText", &LegacyAgeGateLabels::_titleText);
  type.Field("UserInputText", &LegacyAgeGateLabels::_userInputText);
  type.Field("DetailedMessage", &LegacyAgeGateLabels::_detailedMessage);
}
TYPE(LegacyAgeGateViewUi, "Vantor.AgeGates.Legacy.UI.LegacyAgeGateViewUi") {
  type.Base<Component>();
  type.Field("CloseButton", &LegacyAgeGateViewUi::_closeButton);
  type.Field("FullScreenCloseButton", &LegacyAgeGateViewUi::_fullScreenCloseButton);
  type.Field("LeavingAppDisclaimerText", &LegacyAgeGateViewUi::_leavingAppDisclaimer);
  type.Field("TitleText", &LegacyAgeGateViewUi::_titleText);
  type.Field("ChallengeMessage", &LegacyAgeGateViewUi::_challengeMessage);
}
TYPE(NumberAgeGateView, "Vantor.AgeGates.Legacy.Views.NumberAgeGateView") {
  type.Base<AgeGateView>();
  type.Field("ChallengeType", &NumberAgeGateView::_challengeType);
  type.Field("NumberOfFailsAllowed", &NumberAgeGateView::_numberOfFailsAllowed);
  type.Field("InputLength", &NumberAgeGateView::_inputLength).NonNegative();
  type.Field("MinimumAge", &NumberAgeGateView::_minimumAge).NonNegative();
}
TYPE(BirthYearAgeGateView, "Vantor.AgeGates.Legacy.Views.BirthYearAgeGateView") { type.Base<NumberAgeGateView>(); }

void NumberAgeGateView::OnWake() {
  AgeGateView::OnWake();
  if (GetAgeGate())
    GetAgeGate()->ConfigureChallenge = [this](AgeGateChallenge& question) { ConfigureChallenge(question); };
}

void NumberAgeGateView::OnResult(AgeGateChallengeResult result) {
  switch (result) {
    case AgeGateChallengeResult::Cancelled: return OnCancelled();
    case AgeGateChallengeResult::Failed: return OnFailed();
    case AgeGateChallengeResult::Success: return OnSuccess();
  }
}

void NumberAgeGateView::ConfigureChallenge(AgeGateChallenge& question) const {
  if (auto* digits = dynamic_cast<SequenceChallenge*>(&question)) digits->Length = _inputLength;
  if (_minimumAge == 0) return;
  if (auto* year = dynamic_cast<BirthYearChallenge*>(&question)) year->MinAge = _minimumAge;
  if (auto* age = dynamic_cast<MixedAudienceChallenge*>(&question)) age->MinAge = _minimumAge;
}
