#include "game/grownups/settings/reset_handler.h"

#include "game/ui/dialogs/dialog_builder.h"

void ResetHandler::ShowConfirmationPrompt() {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.MessageText = "RESET_ALL_CONFIRM_MSG";
  dialog.ConfirmButtonText = "CONFIRM_BUTTON_MSG";
  dialog.CancelButtonText = "CANCEL_BUTTON_MSG";
  dialog.Cancelled.Add(DialogBuilder::Close());
  dialog.Confirmed.Add(this, &ResetHandler::OnConfirmed);
  dialog.ShowDialog();
}

void ResetHandler::OnConfirmed() {
  DialogBuilder::Close()();
  Actions();
}
