#include "game/ui/dialogs/native_listener.h"

#include "game/ui/dialogs/dialog_builder.h"
#include "object/type.h"

TYPE(NativeListener, "Vantor.VUI.NativeListener") {
  type.Base<Component>();
  type.Method("BuildDialogBox", &NativeListener::BuildDialogBox);
}

void NativeListener::BuildDialogBox(const std::string& confirmText, const std::string& messageText) {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.ConfirmButtonText = confirmText;
  dialog.MessageText = messageText;
  dialog.Confirmed.Add(DialogBuilder::Close());
  dialog.ShowDialog();
}
