// Buttons that ask what their data says. Screens use a DialogBuilder themselves, and do something with the answer.
#include "game/ui/buttons/flow_button_effect.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

class SampleDialogEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonReleased(IVUIButton&) override;

 private:
  std::string _title, _message, _longMessage, _confirm, _cancel, _further;  // keys of texts
  std::string _furtherAction;                                               // of the flow
  bool _needsInternet = false, _hasCloseButton = true;
};

TYPE(SampleDialogEffect, "Vantor.UI.Samples.SampleDialogEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Title", &SampleDialogEffect::_title);
  type.Field("Message", &SampleDialogEffect::_message);
  type.Field("LongMessage", &SampleDialogEffect::_longMessage);
  type.Field("Confirm", &SampleDialogEffect::_confirm);
  type.Field("Cancel", &SampleDialogEffect::_cancel);
  type.Field("Further", &SampleDialogEffect::_further);
  type.Field("FurtherAction", &SampleDialogEffect::_furtherAction);
  type.Field("NeedsInternet", &SampleDialogEffect::_needsInternet);
  type.Field("HasCloseButton", &SampleDialogEffect::_hasCloseButton);
}

void SampleDialogEffect::OnButtonReleased(IVUIButton&) {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.TitleText = _title;
  dialog.MessageText = _message;
  dialog.ScrollMessageText = _longMessage;
  dialog.IsInternetEnabled = _needsInternet;
  dialog.IsCloseButtonActive = _hasCloseButton;
  dialog.ConfirmButtonText = _confirm;
  dialog.CancelButtonText = _cancel;
  if (!_confirm.empty()) dialog.Confirmed.Add(DialogBuilder::Close());
  if (!_cancel.empty()) dialog.Cancelled.Add(DialogBuilder::Close());
  dialog.AddButton(_further, {this, [this] { FlowManager::Instance().TriggerAction(_furtherAction); }});
  dialog.ShowDialog();
}

// Leads on only with a network, and else says why it does not.
class SampleOnlineEffect : public FlowButtonEffect {
 protected:
  void OnButtonReleased(IVUIButton& button) override {
    if (NetworkReachabilityDialog::EvaluateConnectivity({})) FlowButtonEffect::OnButtonReleased(button);
  }
};

TYPE(SampleOnlineEffect, "Vantor.UI.Samples.SampleOnlineEffect") { type.Base<FlowButtonEffect>(); }
