#include "game/platform/system/native_dialog.h"

#include <vector>

#include "device/host.h"
#include "loop/session.h"

namespace {
class NativeDialog : public INativeDialog, public Object, public std::enable_shared_from_this<NativeDialog> {
 public:
  void SetCancellable(bool isCancellable) override { _text.Cancellable = isCancellable; }
  void SetMessage(std::string message) override { _text.Message = std::move(message); }
  void SetTitle(std::string title) override { _text.Title = std::move(title); }
  void AddButton(NativeDialogButton button) override { _buttons[button.Index] = std::move(button); }
  void Hide() override;
  void Show() override;

 private:
  void OnAnswered();

  DialogText _text{.Cancellable = false};
  std::map<int, NativeDialogButton> _buttons;
  Request<std::optional<int>> _answer;
};

std::vector<std::shared_ptr<NativeDialog>> s_shown;  // their users may have let them go
const SessionReset s_reset([] { s_shown.clear(); });

void NativeDialog::Hide() {
  _answer.Release();
  _answer = {};
  std::erase(s_shown, shared_from_this());
}

void NativeDialog::Show() {
  Hide();
  _text.Buttons.clear();
  for (const auto& [index, button] : _buttons)
    if (!button.Text.empty()) _text.Buttons[index] = button.Text;
  s_shown.push_back(shared_from_this());
  _answer = Host::Current().Dialogs->Show(_text);
  _answer.Completed().Add(this, &NativeDialog::OnAnswered);
}

void NativeDialog::OnAnswered() {
  const std::shared_ptr<NativeDialog> kept = shared_from_this();
  const std::optional<int> pressed = _answer.Result();
  Hide();
  const auto button = pressed ? _buttons.find(*pressed) : _buttons.end();
  if (button == _buttons.end() || !button->second.Action) return;
  const std::function<void()> action = button->second.Action;  // which may change the dialog and show it again
  action();
}

class NativeSpinner : public INativeSpinner {
 public:
  void SetOverlayVisible(bool isVisible) override { _darkens = isVisible; }
  void Hide() override {
    Host::Current().Dialogs->SetSpinner(false);
    Hidden();
  }
  void Show() override {
    Host::Current().Dialogs->SetSpinner(true, _darkens);
    Shown();
  }

 private:
  bool _darkens = false;
};
}  // namespace

namespace NativeDialogs {
std::shared_ptr<INativeDialog> Make() { return std::make_shared<NativeDialog>(); }
std::shared_ptr<INativeSpinner> MakeSpinner() { return std::make_shared<NativeSpinner>(); }
}  // namespace NativeDialogs
