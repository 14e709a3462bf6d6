#pragma once
// The screens that a start leads through.
#include "game/ui/flow/view.h"

// Opens first, and leads on: to the introduction until that has been seen to its end.
class PreloadingView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;

 private:
  std::string _standardLaunchFlowAction, _firstLaunchFlowAction;
};

class MainMenuView : public View {
 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;  // and takes the loading screen away
};
