#include "animation/tween.h"
#include "assets/assets.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/grownups/gate/age_gate_panel.h"
#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/vui_dropdown.h"
#include "game/ui/widgets/vui_image.h"
#include "loop/time.h"
#include "object/type.h"

// The words of the sheet.
class AgeGateLabels : public Component, public IAgeGateLabels {
  DESCRIBED;

 public:
  std::string Get(AgeGateLabel label) const override {
    const Ref<VUIText>& text = this->*Of(label);
    return text ? text->GetValue() : std::string();
  }
  void Set(AgeGateLabel label, const std::string& value) override {
    const Ref<VUIText>& text = this->*Of(label);
    if (!text) return;
    text->OwnObject().SetActive(!value.empty());
    text->SetValue(value);
  }

 private:
  static Ref<VUIText> AgeGateLabels::*Of(AgeGateLabel label) {
    switch (label) {
      case AgeGateLabel::BottomTitle: return &AgeGateLabels::_bottomTitleText;
      case AgeGateLabel::ChallengePrompt: return &AgeGateLabels::_challengePromptText;
      case AgeGateLabel::DetailedMessage: return &AgeGateLabels::_detailedMessage;
      case AgeGateLabel::MiddleTitle: return &AgeGateLabels::_middleTitleText;
      case AgeGateLabel::TopTitle: return &AgeGateLabels::_topTitleText;
      case AgeGateLabel::UserInput: return &AgeGateLabels::_userInputText;
      default: return &AgeGateLabels::_titleText;
    }
  }
  Ref<VUIText> _bottomTitleText, _challengePromptText, _detailedMessage, _middleTitleText, _titleText, _topTitleText,
      _userInputText;
};

// What an exit gate says, with the app's name on its own.
class ExitGateTitleText : public Component {
  DESCRIBED;

 public:
  void SetText(const AgeGateExitTitle& title) {
    for (const auto& [label, text] : {std::pair(_firstPartText, title.FirstPart),
                                      {_appName, title.AppName},
                                      {_middlePart, title.MiddlePart},
                                      {_endPart, title.EndPart}})
      if (label) label->SetValue(text);
  }

 private:
  Ref<VUIText> _firstPartText, _appName, _middlePart, _endPart;
};

// The whole sheet. Questions switch its parts on and off.
class AgeGateViewUi : public AgeGateSheet<VUIButton> {
  DESCRIBED;

 public:
  void SetShowExitGateESRBLogo(bool isShown) override { Show(_exitGateESRBLogo, isShown); }
  void SetDetailedMessageActive(bool isActive) override {
    Show(_detailedMessage, isActive);
    Show(_titleLayoutElement, !isActive);
  }
  void Enable(const AgeGateChallenge& question) override;
  int KeyCount() const override { return _keypad ? int(_keypad->PictureButtons().size()) : 0; }
  void Present(const AgeGateChallenge& question) override;
  void ShowResponse(const AgeGateChallenge& question, AgeGateChallengeResponse response) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnCloseButtonReleased() { CloseButtonAction(); }
  void OnBesideReleased();
  void HideSurplusKeys(int mostKeys);

  Ref<VUIButton> _exitGateBackButton;
  Ref<SceneObject> _titleLayoutElement, _detailedMessage;
  Ref<SceneObject> _inputLayout, _keypadNumbers, _keypadShapes, _keypadTShirt, _years;  // one kind of keys each
  Ref<AgeGateKeypad> _keypad;
  Ref<VUIDropdown> _dropdown;
  Ref<VUIImage> _appImage, _appImageMask;
  Ref<ExitGateTitleText> _exitGateTitleText;
  Ref<SceneObject> _exitGateESRBLogo;
  Handle<AudioClip> _exitGateFailSFX;
  Tween _punchTween;
  double _shownAt = 0;
};

TYPE(AgeGateLabels, "Vantor.AgeGates.UI.AgeGateLabels") {
  type.Base<Component>();
  type.Field("BottomTitleText", &AgeGateLabels::_bottomTitleText);
  type.Field("ChallengePromptText", &AgeGateLabels::_challengePromptText);
  type.Field("DetailedMessage", &AgeGateLabels::_detailedMessage);
  type.Field("MiddleTitleText", &AgeGateLabels::_middleTitleText);
  type.Field("TitleText", &AgeGateLabels::_titleText);
  type.Field("TopTitleText", &AgeGateLabels::_topTitleText);
  type.Field("UserInputText", &AgeGateLabels::_userInputText);
}
TYPE(ExitGateTitleText, "Vantor.AgeGates.UI.ExitGateTitleText") {
  type.Base<Component>();
  type.Field("FirstPartText", &ExitGateTitleText::_firstPartText);
  type.Field("AppName", &ExitGateTitleText::_appName);
  type.Field("MiddlePart", &ExitGateTitleText::_middlePart);
  type.Field("EndPart", &ExitGateTitleText::_endPart);
}
TYPE(AgeGateViewUi, "Vantor.AgeGates.UI.AgeGateViewUi") {
  type.Base<Component>();
  type.Field("CloseButton", &AgeGateViewUi::_closeButton);
  type.Field("FullScreenCloseButton", &AgeGateViewUi::_fullScreenCloseButton);
  type.Field("ExitGateBackButton", &AgeGateViewUi::_exitGateBackButton);
  type.Field("ChallengeMessage", &AgeGateViewUi::_challengeMessage);
  type.Field("TitleText", &AgeGateViewUi::_titleText);
  type.Field("TitleLayoutElement", &AgeGateViewUi::_titleLayoutElement);
  type.Field("DetailedMessage", &AgeGateViewUi::_detailedMessage);
  type.Field("LeavingAppDisclaimer", &AgeGateViewUi::_leavingAppDisclaimer);
  type.Field("InputLayout", &AgeGateViewUi::_inputLayout);
  type.Field("KeypadNumbers", &AgeGateViewUi::_keypadNumbers);
  type.Field("KeypadShapes", &AgeGateViewUi::_keypadShapes);
  type.Field("KeypadTShirt", &AgeGateViewUi::_keypadTShirt);
  type.Field("Years", &AgeGateViewUi::_years);
  type.Field("Keypad", &AgeGateViewUi::_keypad);
  type.Field("Dropdown", &AgeGateViewUi::_dropdown);
  type.Field("AppImage", &AgeGateViewUi::_appImage);
  type.Field("AppImageMask", &AgeGateViewUi::_appImageMask);
  type.Field("ExitGateTitleText", &AgeGateViewUi::_exitGateTitleText);
  type.Field("ExitGateESRBLogo", &AgeGateViewUi::_exitGateESRBLogo);
  type.Field("ExitGateFailSFX", &AgeGateViewUi::_exitGateFailSFX);
}

void AgeGateViewUi::OnEnabled() {
  _shownAt = Time::RealTime();
  for (const Ref<VUIButton>& button : {_closeButton, _exitGateBackButton})
    if (button) button->Released.Add(this, &AgeGateViewUi::OnCloseButtonReleased);
  if (_fullScreenCloseButton) _fullScreenCloseButton->Released.Add(this, &AgeGateViewUi::OnBesideReleased);
}

void AgeGateViewUi::OnDisabled() {
  for (const Ref<VUIButton>& button : {_closeButton, _exitGateBackButton})
    if (button) button->Released.Remove(this, &AgeGateViewUi::OnCloseButtonReleased);
  if (_fullScreenCloseButton) _fullScreenCloseButton->Released.Remove(this, &AgeGateViewUi::OnBesideReleased);
  _punchTween.Stop();
}

// The second tap of a double one was meant for the button that led here.
void AgeGateViewUi::OnBesideReleased() {
  constexpr double DoubleTap = 0.4;
  if (Time::RealTime() - _shownAt > DoubleTap) CloseButtonAction();
}

void AgeGateViewUi::Enable(const AgeGateChallenge& question) {
  Show(_inputLayout, question.Layout == AgeGateLayout::Digits);
  Show(_keypadNumbers, question.Layout == AgeGateLayout::Digits);
  Show(_keypadShapes, question.Layout == AgeGateLayout::Shapes);
  Show(_keypadTShirt, question.Layout == AgeGateLayout::Shirts);
  Show(_years, question.Layout == AgeGateLayout::Years);
  HideSurplusKeys(question.MostKeys);
  if (question.Layout == AgeGateLayout::Years) SetShowLeavingAppDisclaimer(false);
}

// With the rows that have none left.
void AgeGateViewUi::HideSurplusKeys(int mostKeys) {
  const std::vector<Ref<VUIButton>> buttons = _keypad ? _keypad->PictureButtons() : std::vector<Ref<VUIButton>>();
  for (size_t i = size_t(mostKeys); i < buttons.size(); ++i) {
    buttons[i]->OwnObject().SetActive(false);
    const Ref<SceneObject> row = buttons[i]->OwnObject().Parent();
    if (row->GetAllBelow<VUIButton>().empty()) row->SetActive(false);
  }
}

void AgeGateViewUi::Present(const AgeGateChallenge& question) {
  if (_dropdown && !question.Years.empty()) {
    _dropdown->SetOptions(question.Years);
    _dropdown->SetValue(0);
  }
  const std::vector<Ref<VUIButton>> buttons = _keypad ? _keypad->PictureButtons() : std::vector<Ref<VUIButton>>();
  for (size_t i = 0; i < std::min(buttons.size(), question.Keys.size()); ++i) {
    const AgeGateKey& key = question.Keys[i];
    if (buttons[i]->Text()) buttons[i]->Text()->SetValue(key.Text);
    const Ref<VUIImage> picture = buttons[i]->GetBelow<VUIImage>();
    if (!picture) continue;
    picture->SetTexture(Packaged::Find<Texture>(key.Picture));
    picture->SetOwnColor(key.Tint);
  }
  if (_appImage) {
    _appImage->SetTexture(question.Image);
    if (_appImageMask) _appImageMask->SetTexture(question.Mask);
    const Ref<SceneObject> whole = _appImageMask ? _appImageMask->OwnObject() : _appImage->OwnObject();
    whole->SetActive(bool(question.Image));
  }
  if (_exitGateTitleText) {
    _exitGateTitleText->OwnObject().SetActive(question.ExitTitle.has_value());
    if (question.ExitTitle) {
      _exitGateTitleText->SetText(*question.ExitTitle);
      Show(_titleLayoutElement, false);
      SetShowLeavingAppDisclaimer(false);
    }
  }
}

void AgeGateViewUi::ShowResponse(const AgeGateChallenge& question, AgeGateChallengeResponse response) {
  const bool isRight = question.HasAccepted(response);
  if (!isRight) AudioManager::Instance().PlaySFX(_exitGateFailSFX);
  if (question.Layout != AgeGateLayout::Shirts) return;
  constexpr float Pale = 0.3f;
  for (const Ref<VUIButton>& button : _keypad->PictureButtons()) {
    if (isRight && button->Text() && question.IsValidResponse(button->Text()->GetValue())) continue;
    if (const Ref<VUIImage> picture = button->GetBelow<VUIImage>()) picture->SetOwnColor({1, 1, 1, Pale});
  }
  if (!isRight) _punchTween = Tweens::PunchPosition(OwnObject(), {30, 0, 0}, 0.7f, 10, 0.3f);
}
