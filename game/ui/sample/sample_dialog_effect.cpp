// A button that asks what its data says. Screens use a DialogBuilder themselves, and do something with the answer.
#include "game/ui/buttons/vui_button_effect.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

// Shows a dialog made from its fields when its button is released. The fields are copied into a
// fresh DialogBuilder on each release, and an answer does no more than trigger the flow's CLOSE
// action.
class SampleDialogEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonReleased(IVUIButton&) override;

 private:
  std::string _title, _message, _longMessage, _confirm, _cancel, _further;  // keys of texts
  // These hold when the data leave the fields out: no internet needed, and a close button shown.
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
  type.Field("NeedsInternet", &SampleDialogEffect::_needsInternet);
  type.Field("HasCloseButton", &SampleDialogEffect::_hasCloseButton);
}

void SampleDialogEffect::OnButtonReleased(IVUIButton&) {
  const Ref<FlowManager> flow = FlowManager::Instance();
  // One handler serves all the buttons. The lambda holds its own reference to the flow, because
  // the answer may come after this method has returned.
  const Handler<> close(flow.Get(), [flow] { flow->TriggerAction("CLOSE"); });
  DialogBuilder dialog;
  // The strings are keys, so the dialog has to look them up instead of showing them as they are.
  dialog.IsLocalized = true;
  dialog.TitleText = _title;
  dialog.MessageText = _message;
  dialog.ScrollMessageText = _longMessage;
  dialog.IsInternetEnabled = _needsInternet;
  dialog.IsCloseButtonActive = _hasCloseButton;
  dialog.ConfirmButtonText = _confirm;
  dialog.CancelButtonText = _cancel;
  // An empty key leaves this answer without a handler; the same goes for cancelling.
  if (!_confirm.empty()) dialog.Confirmed.Add(close);
  if (!_cancel.empty()) dialog.Cancelled.Add(close);
  dialog.AddButton(_further, close);
  dialog.ShowDialog();
}
