#include <string>

#include "game/ui/dialogs/dialog_builder.h"
#include "object/type.h"
#include "scene/component.h"

// Tells the family something, with one button that closes it; for calls wired in data.
class NativeListener : public Component {
  DESCRIBED;

 public:
  void BuildDialogBox(const std::string& confirmText, const std::string& messageText);  // both are keys
  void Tell() { BuildDialogBox(_confirmText, _messageText); }                           // a wire has but one value

  template <class T>
  static T& RegisterListener() {  // on a new object of its type's name
    return SceneObject::Create(std::string(Types::Of<T>().Name())).template AddComponent<T>();
  }

 private:
  std::string _confirmText, _messageText;
};

TYPE(NativeListener, "Vantor.VUI.NativeListener") {
  type.Base<Component>();
  type.Field("ConfirmText", &NativeListener::_confirmText);
  type.Field("MessageText", &NativeListener::_messageText);
  type.Method("BuildDialogBox", &NativeListener::BuildDialogBox);
  type.Method("Tell", &NativeListener::Tell);
}

void NativeListener::BuildDialogBox(const std::string& confirmText, const std::string& messageText) {
  DialogBuilder dialog;
  dialog.IsLocalized = true;
  dialog.ConfirmButtonText = confirmText;
  dialog.MessageText = messageText;
  dialog.Confirmed.Add(DialogBuilder::Close());
  dialog.ShowDialog();
}
