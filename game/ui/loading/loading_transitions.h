#pragma once
// Changes of screens behind a loading screen. The screen that opens next takes it away.
//
//   LoadingScreenTransitionOperation::Execute("GO_TO_MAIN_MENU");
//   StageLoadingScreenTransitionOperation::Execute("GO_TO_DORMROOM", {{"SPAWN", id}}, "Elevator");
//
// Nobody has to keep an operation: it lives until its last step. Where a step has nothing to wait for, the next one
// follows; the loading screen goes again when the action cannot be done.
#include <string>

#include "game/ui/buttons/vui_button_effect.h"
#include "game/ui/flow/flow_parameters.h"
#include "object/object.h"

class IStage;

class LoadingScreenTransitionOperation : public Object {
 public:
  // An empty action only shows the screen; an empty screen id means the default one. False if nothing will happen.
  static bool Execute(std::string action, FlowParameters parameters = {}, const std::string& screenID = {});

 protected:
  bool Begin(std::string action, FlowParameters parameters, const std::string& screenID);
  virtual void OnLoadingScreenShown() { TriggerAction(); }
  void TriggerAction();  // as soon as no other change runs

 private:
  void OnShown();
  void End();
  std::string _action;
  FlowParameters _parameters;
};

// The same out of a room: its stage is saved first, then the room is closed and unloaded.
class StageLoadingScreenTransitionOperation : public LoadingScreenTransitionOperation {
 public:
  static bool Execute(std::string action, FlowParameters parameters = {}, const std::string& screenID = {});

 private:
  void OnLoadingScreenShown() override;
  void OnStageSaved();
  void OnStageUnloaded();
  void WatchStage();
  void Leave();
  Ref<IStage> _stage;
  bool _isLeaving = false;
};

// A door out of the room. It cannot be pressed again while the change runs.
class StageLoadingScreenTransitionButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonReleased(IVUIButton& button) override;

 private:
  void OnStayed();
  void SetInteractable(bool isInteractable);
  std::string _action;
};
