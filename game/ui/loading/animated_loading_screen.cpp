/*
 * Runs a loading screen through show, loop and hide, with a timer that stands for the end of the
 * current clip. A request to hide is only noted; each update moves the timer and then checks
 * whether the hide clip may start. StartShowSequence clears the loop count and any old request.
 */
#include "game/ui/loading/animated_loading_screen.h"

#include "animation/clip_player.h"
#include "object/log.h"
#include "object/type.h"

TYPE(AnimatedLoadingScreen, "Vantor.Flow.AnimatedLoadingScreen") {
  type.Base<LoadingScreen>();
  type.Field("ShowAnimation", &AnimatedLoadingScreen::ShowAnimation);
  type.Field("HideAnimation", &AnimatedLoadingScreen::HideAnimation);
  type.Field("LoopingAnimation", &AnimatedLoadingScreen::LoopingAnimation);
  type.Field("MinimumLoops", &AnimatedLoadingScreen::MinimumLoops);
}

void AnimatedLoadingScreen::OnWake() {
  _animation = GetBelow<ClipPlayer>(Inactive::Include);
  if (!_animation) Log::Warning("There must be a ClipPlayer in the loading screen's hierarchy", this);
  _animationTimer.IsHandlingPauseManager = true;
  _animationTimer.OnDone = [this] { OnAnimationTimerDone(); };
}

void AnimatedLoadingScreen::PlayAnimation(Playing what, const std::string& name) {
  _playing = what;
  const std::optional<PlayableClip> clip = _animation ? _animation->Find(name) : std::nullopt;
  // A clip at speed zero or below would never reach its end by this reckoning, so it is treated as
  // missing. A length of 2 at speed 0.5 runs for 4 seconds.
  if (clip && clip->Speed > 0) {
    _animation->Play(name);
    _animationTimer.Start(clip->Length / clip->Speed);
  } else if (what == Playing::Loop) {
    // No loop can be counted without a clip, so the minimum counts as reached; otherwise a request
    // to hide would wait forever.
    _numberOfLoops = MinimumLoops;
  } else {
    OnAnimationTimerDone();
  }
}

void AnimatedLoadingScreen::OnAnimationTimerDone() {
  if (_playing == Playing::Show) return OnShown();
  if (_playing == Playing::Loop) {
    ++_numberOfLoops;
    return _animationTimer.Start();
  }
  _playing = Playing::Nothing;
  OnHidden();
}

void AnimatedLoadingScreen::StartShowSequence() {
  _numberOfLoops = 0;
  _isAskedToHide = false;
  PlayAnimation(Playing::Show, ShowAnimation);
}

void AnimatedLoadingScreen::OnShown() {
  LoadingScreen::OnShown();
  PlayAnimation(Playing::Loop, LoopingAnimation);
}

void AnimatedLoadingScreen::StartHideSequence() {
  _isAskedToHide = true;
  HideIfAsked();
}

void AnimatedLoadingScreen::HideIfAsked() {
  // The show clip is never cut short. With a minimum of 2, a request during the first loop waits
  // until the second has ended, while one during the fourth starts the hide clip at once, in the
  // middle of the loop.
  if (!_isAskedToHide || _playing == Playing::Show || (_playing == Playing::Loop && _numberOfLoops < MinimumLoops))
    return;
  _isAskedToHide = false;
  PlayAnimation(Playing::Hide, HideAnimation);
}

void AnimatedLoadingScreen::OnUpdate() {
  // The timer goes first, so a loop that ends in this frame already counts for the check below.
  _animationTimer.Update();
  HideIfAsked();
}
