#pragma once
// Questions in the system's own look, for moments when the game's dialogs are not there yet.
//
//   auto dialog = CoreServices::Get<PlatformService>()->CreateNativeDialog();
//   dialog->SetTitle("The tablet is full");
//   dialog->AddButton({0, "Try again", [this] { Check(); }});
//   dialog->Show();                               // stands until it is answered or hidden, whoever keeps it
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "device/plugins.h"
#include "loop/request.h"

struct NativeDialogButton {
  int Index = 0;                 // buttons stand in the order of their numbers
  std::string Text;              // one without a text is not shown
  std::function<void()> Action;  // in a frame after the press
};

class NativeDialog : public Object, public std::enable_shared_from_this<NativeDialog> {
 public:
  void SetCancellable(bool isCancellable) { _text.Cancellable = isCancellable; }  // false at first: it must be answered
  void SetMessage(std::string message) { _text.Message = std::move(message); }
  void SetTitle(std::string title) { _text.Title = std::move(title); }
  void AddButton(NativeDialogButton button) { _buttons[button.Index] = std::move(button); }  // replaces its namesake
  void Hide();
  void Show();

 private:
  void OnAnswered();

  DialogText _text{.Cancellable = false};
  std::map<int, NativeDialogButton> _buttons;
  Request<std::optional<int>> _answer;
};

// Says that the game is busy.
class NativeSpinner {
 public:
  Event<> Hidden, Shown;

  void SetOverlayVisible(bool isVisible) {
    _darkens = isVisible;
  }  // whether it darkens the game; from the next Show on
  void Hide();
  void Show();

 private:
  bool _darkens = false;
};
