/*
 * Turns the subject to a target angle with one tween, whose end calls StopTransition. Starting
 * again stops the tween before it.
 */
#include "game/ui/transitions/rotate_transition_asset.h"

#include "object/type.h"

TYPE(RotateTransitionAsset, "Vantor.UI.Components.RotateTransitionAsset") {
  type.Base<TransitionAsset>();
  type.Field("EaseType", &RotateTransitionAsset::_easeType);
  type.Field("RotateMode", &RotateTransitionAsset::_rotateMode);
  type.Field("Target", &RotateTransitionAsset::_target);
}

// Without a subject Started is still told, but no tween runs to bring Stopped after it.
void RotateTransitionAsset::StartTransition() {
  _tweener.Stop();
  if (const Ref<SceneObject> subject = SubjectObject())
    _tweener = Tweens::Turn(subject, _target, Duration(), _rotateMode)
                   .With(_easeType)
                   .After(Delay())
                   .Then({this, &RotateTransitionAsset::StopTransition});
  OnStarted();
}

// Finish runs the tween's end handler, so a running turn tells Stopped first and then Completed.
void RotateTransitionAsset::CompleteTransition() {
  const Handle<RotateTransitionAsset> self = this;  // a handler may let go of it
  _tweener.Finish();
  OnCompleted();
}

void RotateTransitionAsset::StopTransition() {
  _tweener.Stop();
  OnStopped();
}
