#include "assets/assets.h"
#include "device/app.h"
#include "game/core/startup/scriptable_action.h"
#include "game/core/time/delay_call.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

class CanvasRect;

// Asks whether the child wants to leave. "Yes" is the phone's home button; on a desktop it saves and ends the game.
class AppQuitConfirmationDialog : public Object, public IConfirmationDialog {
 public:
  void Show() override;

 private:
  void OnConfirmed();
  void OnCancelled();
  Ref<CanvasRect> _picture;  // goes with the dialog, if that has opened
};

// Makes it the flow's question, once the game has started.
class LaunchAndroidAction : public ScriptableAction {
 public:
  void Invoke() override;
};

TYPE(LaunchAndroidAction, "Vantor.VIX.Initialization.LaunchAndroidAction") { type.Base<ScriptableAction>(); }

void AppQuitConfirmationDialog::Show() {
  DialogBuilder question;
  question.IsLocalized = true;
  question.IsCloseButtonActive = false;  // "no" looks the same
  question.MessageText = "QUIT_CONFIRMATION_MESSAGE";
  question.ConfirmButtonText = "CONFIRM_BUTTON_MSG";
  question.CancelButtonText = "CANCEL_BUTTON_MSG";
  if (_picture && !_picture->OwnObject().Parent()) DestroyLater(Ref<SceneObject>(_picture->OwnObject()));
  if (const Handle<Template> picture = Packaged::Find<Template>("UI/Dialogs/Leave"))
    _picture = CanvasRect::Of(Copy(picture->Root()));
  question.AddContent(_picture);
  question.Confirmed.Add(this, &AppQuitConfirmationDialog::OnConfirmed);
  question.Cancelled.Add(this, &AppQuitConfirmationDialog::OnCancelled);
  question.ShowDialog();
}

void AppQuitConfirmationDialog::OnCancelled() { FlowManager::Instance().TriggerAction("CLOSE"); }

// The child sees the question go before the game does.
void AppQuitConfirmationDialog::OnConfirmed() {
  OnCancelled();
  DelayCall::BySeconds(0.5f, this, [] { App::SendToBack(); });
}

void LaunchAndroidAction::Invoke() {
  if (!FlowManager::IsInstanceNull())
    FlowManager::Instance().SetAppQuitConfirmationDialog(std::make_unique<AppQuitConfirmationDialog>());
}
