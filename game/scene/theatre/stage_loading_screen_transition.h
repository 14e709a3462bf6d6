#pragma once
// A change of screens out of a room, behind a loading screen: its stage is saved first, then the room is closed and
// unloaded.
//
//   StageLoadingScreenTransitionOperation::Execute("GO_TO_DORMROOM", {{"SPAWN", id}}, "Elevator");
#include "game/ui/buttons/vui_button_effect.h"
#include "game/ui/loading/loading_transitions.h"

class IStage;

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
  virtual FlowParameters Parameters() const { return {}; }  // for the next view

 private:
  void OnStayed();
  void SetInteractable(bool isInteractable);
  std::string _action;
};
