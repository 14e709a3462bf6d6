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
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;  // and takes the loading screen away

 private:
  // The picture says the game's name in one language; a ribbon below it does in the others.
  void ShowName();
  Ref<SceneObject> _nameRibbon;
  std::string _nameOnPicture;
};
