#pragma once
// Asks whether the child wants to leave; asked again, it takes the question away. "Yes" sends the game to the
// background: nothing is closed.
#include <memory>

#include "game/core/startup/scriptable_action.h"
#include "game/ui/flow/flow_manager.h"

class INativeDialog;

class AppQuitConfirmationDialog : public Object, public IConfirmationDialog {
 public:
  void Show() override;

 private:
  void OnConfirmed();
  std::weak_ptr<INativeDialog> _question;  // while it stands
};

// Makes it the flow's question, once the game has started.
class LaunchAndroidAction : public ScriptableAction {
 public:
  void Invoke() override;
};
