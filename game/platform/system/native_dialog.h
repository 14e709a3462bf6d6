#pragma once
// Questions in the system's own look, for moments when the game's dialogs are not there yet.
//
//   auto dialog = CoreServices::Get<IPlatformService>()->CreateNativeDialog();
//   dialog->SetTitle("The tablet is full");
//   dialog->AddButton({0, "Try again", [this] { Check(); }});
//   dialog->Show();                               // stands until it is answered or hidden, whoever keeps it
#include <functional>
#include <memory>
#include <string>

#include "object/event.h"

struct NativeDialogButton {
  int Index = 0;                 // buttons stand in the order of their numbers
  std::string Text;              // one without a text is not shown
  std::function<void()> Action;  // in a frame after the press
};

class INativeDialog {
 public:
  virtual ~INativeDialog() = default;
  virtual void SetCancellable(bool isCancellable) = 0;  // false at first: it must be answered
  virtual void SetMessage(std::string message) = 0;
  virtual void SetTitle(std::string title) = 0;
  virtual void AddButton(NativeDialogButton button) = 0;  // replaces one with the same number
  virtual void Hide() = 0;
  virtual void Show() = 0;
};

// Says that the game is busy.
class INativeSpinner {
 public:
  Event<> Hidden, Shown;

  virtual ~INativeSpinner() = default;
  virtual void SetOverlayVisible(bool isVisible) = 0;  // whether it darkens the game; from the next Show on
  virtual void Hide() = 0;
  virtual void Show() = 0;
};

namespace NativeDialogs {
std::shared_ptr<INativeDialog> Make();
std::shared_ptr<INativeSpinner> MakeSpinner();
}  // namespace NativeDialogs
