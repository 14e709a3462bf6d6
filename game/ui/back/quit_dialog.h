#pragma once
// Asks whether the child wants to leave. "Yes" sends the game to the background: nothing is closed.
#include "game/core/startup/scriptable_action.h"
#include "game/ui/flow/flow_manager.h"

class AppQuitConfirmationDialog : public Object, public IConfirmationDialog {
 public:
  void Show() override;

 private:
  void OnConfirmed();
  void OnCancelled();
};

// Makes it the flow's question, once the game has started.
class LaunchAndroidAction : public ScriptableAction {
 public:
  void Invoke() override;
};
