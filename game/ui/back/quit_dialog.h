#pragma once
// Asks whether the child wants to leave. "Yes" sends the game to the background: nothing is closed.
#include "game/core/startup/scriptable_action.h"
#include "game/ui/flow/flow_manager.h"

class CanvasRect;

class AppQuitConfirmationDialog : public Object, public IConfirmationDialog {
 public:
  void Show() override;

 private:
  void OnConfirmed();
  void OnCancelled();
  Ref<CanvasRect> _picture;  // goes with the dialog, if that has opened
};

// Makes it the flow's question, once the game has started.
class LaunchAndroidAction : public ScriptableAction {
 public:
  void Invoke() override;
};
