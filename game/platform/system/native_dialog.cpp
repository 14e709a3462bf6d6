/*
 * Shows the system's dialogs and keeps each alive while it waits for an answer. Show enters the
 * dialog in s_shown and listens to _answer; OnAnswered takes it out again through Hide and then
 * runs the action of the pressed button.
 */
#include "game/platform/system/native_dialog.h"

#include <vector>

#include "device/host.h"
#include "loop/session.h"

namespace {
std::vector<std::shared_ptr<NativeDialog>> s_shown;  // their users may have let them go
const SessionReset s_nativeDialogReset([] { s_shown.clear(); });
}  // namespace

void NativeDialog::Hide() {
  _answer.Release();
  _answer = {};
  std::erase(s_shown, shared_from_this());
}

void NativeDialog::Show() {
  // Drops a question that still stands, so showing twice does not enter the dialog twice.
  Hide();
  _text.Buttons.clear();
  for (const auto& [index, button] : _buttons)
    if (!button.Text.empty()) _text.Buttons[index] = button.Text;
  s_shown.push_back(shared_from_this());
  _answer = Host::Current().Dialogs->Show(_text);
  _answer.Completed().Add(this, &NativeDialog::OnAnswered);
}

void NativeDialog::OnAnswered() {
  // Hide removes the entry in s_shown, which may be the last owner; this pointer keeps the dialog
  // until the action has returned.
  const std::shared_ptr<NativeDialog> kept = shared_from_this();
  const std::optional<int> pressed = _answer.Result();
  Hide();
  const auto button = pressed ? _buttons.find(*pressed) : _buttons.end();
  if (button == _buttons.end() || !button->second.Action) return;
  const std::function<void()> action = button->second.Action;  // which may change the dialog and show it again
  action();
}

void NativeSpinner::Hide() {
  Host::Current().Dialogs->SetSpinner(false);
  Hidden();
}

void NativeSpinner::Show() {
  Host::Current().Dialogs->SetSpinner(true, _darkens);
  Shown();
}
