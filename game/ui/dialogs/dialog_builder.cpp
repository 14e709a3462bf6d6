/*
 * Collects the texts, switches, buttons and listeners of a dialog and hands them to the flow as
 * parameters of one action. The answers come back through functions that share the builder's
 * events, so the builder may be gone by the time the dialog is answered. On top of it stands a
 * ready dialog for a missing network.
 */
#include "game/ui/dialogs/dialog_builder.h"

#include <algorithm>

#include "game/platform/network/internet_reachability.h"
#include "game/ui/flow/flow_manager.h"

void DialogBuilder::AddButton(const std::string& text, Handler<> pressed) {
  const bool isKnown =
      std::any_of(_dynamicButtons.begin(), _dynamicButtons.end(), [&](auto& button) { return button.first == text; });
  // Drops a button without a text or a handler. A second one with the same text is dropped too,
  // and the first keeps its handler.
  if (!text.empty() && pressed && !isKnown) _dynamicButtons.emplace_back(text, std::move(pressed));
}

void DialogBuilder::AddContent(Ref<CanvasRect> content) {
  if (content) _dynamicContent.push_back(content);
}

FlowParameters DialogBuilder::CreateFlowParameters() const {
  // Each raises the event with those who listen by then.
  const auto raise = [&](Event<> Answers::*event) -> std::function<void()> {
    // Copies the shared pointer and not the events: it keeps them alive after the builder, and
    // listeners added after ShowDialog are still called.
    return [answers = _answers, event] { ((*answers).*event)(); };
  };
  // Whether confirm and cancel are offered is settled here, by a listener or a text. A listener
  // added to Confirmed later is called, but does not bring up the button.
  FlowParameters parameters = {
      {"STYLE", Style},
      {"DYNAMIC_BUTTONS", _dynamicButtons},
      {"DYNAMIC_CONTENT", _dynamicContent},
      {"IS_BACKGROUND_BUTTON_ENABLED", IsBackgroundButtonEnabled},
      {"IS_OVERLAY_ENABLED", IsOverlayEnabled},
      {"IS_LOCALIZED", IsLocalized},
      {"IS_CLOSE_BUTTON_ACTIVE", IsCloseButtonActive},
      {"IS_INTERNET_ENABLED", IsInternetEnabled},
      {"IS_CONFIRM_BUTTON_ENABLED", !Confirmed.IsEmpty() || !ConfirmButtonText.empty()},
      {"IS_CANCEL_BUTTON_ENABLED", !Cancelled.IsEmpty() || !CancelButtonText.empty()},
      {"CANCELLED_ACTION", raise(&Answers::Cancelled)},
      {"CLOSED_ACTION", raise(&Answers::Closed)},
      {"CONFIRMED_ACTION", raise(&Answers::Confirmed)},
      {"OPENED_ACTION", raise(&Answers::Opened)},
      {"NO_BUTTON", CancelButtonText},
      {"YES_BUTTON", ConfirmButtonText},
      {"MESSAGE", MessageText},
      {"SCROLLABLE_MESSAGE", ScrollMessageText},
      {"TITLE", TitleText},
      {"TEXT_SIZE_OVERRIDE", TextSizeOverride},
  };
  // Set after the builder's own values, so that a caller's "TITLE" wins over TitleText.
  for (const auto& [key, value] : Parameters) parameters.Set(key, value);
  return parameters;
}

void DialogBuilder::ShowDialog() const {
  // Without a flow manager or an action nothing is shown, and no answer will come.
  if (!FlowManager::IsInstanceNull() && !FlowAction.empty())
    FlowManager::Instance().TriggerAction(FlowAction, CreateFlowParameters());
}

Handler<> DialogBuilder::Close() {
  if (FlowManager::IsInstanceNull()) return {};
  return {&FlowManager::Instance(), [] { FlowManager::Instance().TriggerAction("CLOSE"); }};
}

namespace NetworkReachabilityDialog {
bool IsNetworkReachable() { return VantorInternetReachability::Instance().IsInternetReachable(); }

bool EvaluateConnectivity(const Handler<>& reachable, const Handler<>& unreachable) {
  // Asked once, so that the handler called and the value returned agree even if the network
  // changes meanwhile.
  const bool isReachable = IsNetworkReachable();
  isReachable ? reachable() : ShowNetworkUnreachable(unreachable);
  return isReachable;
}

void ShowNetworkUnreachable(const Handler<>& closed) {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.TitleText = "NO_INTERNET2_POPUP_MSG";
  dialog.MessageText = "NO_INTERNET2_POPUP_MSG_2";
  dialog.ConfirmButtonText = "CONFIRM_BUTTON_MSG";
  // Confirming only closes the dialog. The caller's handler hangs on Closed, so it waits until the
  // dialog has gone.
  dialog.Confirmed.Add(DialogBuilder::Close());
  if (closed) dialog.Closed.Add(closed);
  dialog.ShowDialog();
}
}  // namespace NetworkReachabilityDialog
