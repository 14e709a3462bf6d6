#pragma once
// AnimatedLoadingScreen: plays three clips by name. One brings it in, one goes round while it covers the screen, at
// least once, and one takes it away.
#include <string>

#include "game/core/time/utilities_timer.h"
#include "game/ui/flow/loading_screen.h"

class ClipPlayer;

class AnimatedLoadingScreen : public LoadingScreen {
  DESCRIBED;

 public:
  std::string ShowAnimation = "Start", HideAnimation = "End", LoopingAnimation = "Cycle";
  int MinimumLoops = 1;

  bool IsBusy() const override { return _isAskedToHide || _playing == Playing::Hide || LoadingScreen::IsBusy(); }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void StartShowSequence() override;
  void StartHideSequence() override;
  void OnShown() override;

 private:
  enum class Playing { Nothing, Show, Loop, Hide };
  // A clip that is missing counts as ended at once.
  void PlayAnimation(Playing what, const std::string& name);
  void OnAnimationTimerDone();
  void HideIfAsked();

  Ref<ClipPlayer> _animation;
  Vantor::Utilities::Timer _animationTimer;  // holds while the game is paused
  Playing _playing = Playing::Nothing;
  int _numberOfLoops = 0;
  bool _isAskedToHide = false;
};
