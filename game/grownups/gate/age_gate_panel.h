#pragma once
// The sheet of paper that every gate is asked on: its keys, its words, and what else a question shows. Gates know them
// by these three interfaces.
#include <string>

#include "canvas/canvas_rect.h"
#include "game/grownups/gate/age_gate_challenge.h"
#include "game/ui/buttons/vui_button.h"

class IAgeGateKeypad {
 public:
  virtual ~IAgeGateKeypad() = default;
  Event<const std::string&, const std::string&> ButtonReleased;  // what it stands for, and how that is displayed
  Event<> OkButtonReleased, ResetInputButtonReleased;

  virtual void SetEnableOkButton(bool isEnabled) = 0;
  virtual void SetEnableResetInputButton(bool isEnabled) = 0;
  virtual void SetInteractable(bool isInteractable) = 0;
};

enum class AgeGateLabel { BottomTitle, ChallengePrompt, DetailedMessage, MiddleTitle, Title, TopTitle, UserInput };

class IAgeGateLabels {
 public:
  virtual ~IAgeGateLabels() = default;
  virtual std::string Get(AgeGateLabel label) const = 0;
  virtual void Set(AgeGateLabel label, const std::string& text) = 0;  // an empty one hides it
};

class IAgeGateViewUi {
 public:
  virtual ~IAgeGateViewUi() = default;
  Event<> CloseButtonAction;

  virtual void SetFullScreenCloseButtonEnabled(bool isEnabled) = 0;
  virtual void SetShowChallengeMessage(bool isShown) = 0;
  virtual void SetShowCloseButton(bool isShown) = 0;
  virtual void SetShowLeavingAppDisclaimer(bool isShown) = 0;
  virtual void SetShowTitle(bool isShown) = 0;
  virtual void SetDetailedMessageActive(bool isActive) {}  // in place of the title

  // What only some questions need.
  virtual void Enable(const AgeGateChallenge& question) {}  // once: its kind of keys
  virtual int KeyCount() const { return 0; }                // those with pictures
  virtual void Present(const AgeGateChallenge& question) {}
  virtual void ShowResponse(const AgeGateChallenge& question, AgeGateChallengeResponse response) {}
  virtual void SetShowExitGateESRBLogo(bool isShown) {}
};

// What the sheets of all kinds of buttons have in common.
template <class Button>
class AgeGateSheet : public Component, public IAgeGateViewUi {
 public:
  void SetFullScreenCloseButtonEnabled(bool isEnabled) override {
    if (_fullScreenCloseButton) _fullScreenCloseButton->SetEnabled(isEnabled);
  }
  void SetShowCloseButton(bool isShown) override {
    if (_closeButton) _closeButton->OwnObject().SetActive(isShown);
  }
  void SetShowChallengeMessage(bool isShown) override { Show(_challengeMessage, isShown); }
  void SetShowLeavingAppDisclaimer(bool isShown) override { Show(_leavingAppDisclaimer, isShown); }
  void SetShowTitle(bool isShown) override { Show(_titleText, isShown); }

 protected:
  static void Show(const Ref<SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
  }
  Ref<Button> _closeButton, _fullScreenCloseButton;
  Ref<SceneObject> _challengeMessage, _leavingAppDisclaimer, _titleText;
};

// A key that stands for a digit. All others answer with their text.
class AgeGateKeypadButton : public VUIButton {
  DESCRIBED;

 public:
  int ButtonNumber() const { return _buttonNumber; }

 private:
  int _buttonNumber = 0;
};

// All keys of all kinds. The list begins with the digits, from 0 on.
class AgeGateKeypad : public Component, public IAgeGateKeypad {
  DESCRIBED;

 public:
  const std::vector<Ref<VUIButton>>& Buttons() const { return _buttons; }
  std::vector<Ref<VUIButton>> PictureButtons() const;  // that can be seen
  Ref<VUIButton> OkButton() const { return _okButton; }
  void PressButton(int buttonId);  // as a finger does

  void SetEnableOkButton(bool isEnabled) override;
  void SetEnableResetInputButton(bool isEnabled) override;
  void SetInteractable(bool isInteractable) override;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void Press(Ref<VUIButton> button);
  void OnReleased(Ref<IVUIButton> button);
  void OnOkReleased() { OkButtonReleased(); }
  void OnResetReleased() { ResetInputButtonReleased(); }
  std::vector<Ref<VUIButton>> _buttons;
  Ref<VUIButton> _okButton, _resetInputButton;
};
