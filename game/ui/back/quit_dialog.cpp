#include "game/ui/back/quit_dialog.h"

#include "device/app.h"
#include "game/core/services/core_services.h"
#include "game/core/time/delay_call.h"
#include "game/platform/system/platform_service.h"
#include "game/ui/flow/dialog_view.h"
#include "object/type.h"

TYPE(LaunchAndroidAction, "Vantor.VIX.Initialization.LaunchAndroidAction") { type.Base<ScriptableAction>(); }

void AppQuitConfirmationDialog::Show() {
  if (const std::shared_ptr<INativeDialog> standing = _question.lock()) return standing->Hide();
  const Ref<IPlatformService> platform = CoreServices::Get<IPlatformService>();
  if (!platform) return;
  const std::shared_ptr<INativeDialog> question = platform->CreateNativeDialog();
  _question = question;
  const auto text = [](const char* key) { return DialogView::GetLocalizedText(key, key); };
  question->SetCancellable(true);
  question->SetMessage(text("QUIT_CONFIRMATION_MESSAGE"));
  question->AddButton({0, text("CANCEL_BUTTON_MSG"), {}});
  question->AddButton({1, text("CONFIRM_BUTTON_MSG"), [this] { OnConfirmed(); }});
  question->Show();
}

// The child sees the question go before the game does.
void AppQuitConfirmationDialog::OnConfirmed() {
  DelayCall::BySeconds(0.5f, this, [] { App::SendToBack(); });
}

void LaunchAndroidAction::Invoke() {
  if (!FlowManager::IsInstanceNull())
    FlowManager::Instance().SetAppQuitConfirmationDialog(std::make_unique<AppQuitConfirmationDialog>());
}
