#pragma once
// Turns its subject. Run to its end it tells Stopped, not Completed.
#include "game/ui/transitions/transition.h"

class RotateTransitionAsset : public TransitionAsset {
  DESCRIBED;

 public:
  void CompleteTransition() override;
  void StartTransition() override;
  void StopTransition() override;

 protected:
  void OnDestroyed() override { _tweener.Stop(); }

 private:
  Ease _easeType = Ease::Default;
  TurnMode _rotateMode = TurnMode::Shortest;
  Vec3 _target;  // degrees
  Tween _tweener;
};
