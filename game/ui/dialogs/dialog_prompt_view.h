#pragma once
// DialogPromptView: the one screen of all dialogs. Open it with a DialogBuilder only: it says everything about it.
#include <functional>

#include "game/ui/buttons/vui_button.h"
#include "game/ui/dialogs/vui_view.h"
#include "game/ui/text/vui_text.h"

class VUITextContent;

class DialogPromptView : public VUIView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnFocusGain() override;
  void OnViewClosed() override;
  virtual void OnCloseButtonReleased();

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroyed() override;
  Ref<VUIText> MessageText() const { return _message; }

 private:
  void SetUpButtons();
  void SetUpButton(Ref<VUIButton> button, const char* enabledKey, void (DialogPromptView::*released)());
  void AddButton(const std::string& text, const Handler<>& pressed);
  void SetUpContent();
  void ShowTexts();
  void ShowSized(Ref<VUIText> label, const std::string& text);
  template <class T>
  T Asked(const char* key) const {
    return _asked.Get<T>(key);
  }
  std::string Translated(const std::string& given) const;
  std::string Text(const char* key) const;  // of a parameter
  void Call(const char* key) const;
  void OnConfirmed();
  void OnCancelled();
  void OnNetworkReachabilityChanged(bool isReachable);

  Ref<VUIButton> _backgroundButton, _cancelButton, _confirmButton, _closeButton;
  Ref<VUIText> _title, _message;
  Ref<VUITextContent> _scrollableMessage;
  Ref<SceneObject> _titleContainer, _messageContainer, _scrollableMessageContainer, _buttonsContainer, _overlay;
  bool _shouldCloseOnFocusGain = true;  // after another screen has covered it

  FlowParameters _asked;  // what it was loaded with: those of the view change with its focus
  bool _isLocalized = false, _isOffline = false, _hasContent = false;
  std::vector<std::pair<Ref<VUIText>, std::string>> _furtherLabels;  // of further buttons, with what was asked for
};
