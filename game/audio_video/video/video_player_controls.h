#pragma once
// VideoPlayerControls: what a finger can do to a film. The first tap on the picture shows the buttons, the next one
// skips the film, if that is allowed. They only tell; their screen turns it into calls of the player.
#include "game/core/time/utilities_timer.h"
#include "object/event.h"
#include "render/texture.h"
#include "scene/component.h"

class GraphicFader;
class VUIButton;
class VUISlider;

class VideoPlayerControl : public Component {
  DESCRIBED;

 public:
  void SetShown(bool isShown);  // fades it in or out

 private:
  Ref<GraphicFader> _graphicFader;
};

class VideoPlayerButton : public VideoPlayerControl {
  DESCRIBED;

 public:
  Event<> Released;
  void SetIdleSprite(Handle<Sprite> sprite);
  void SetPressedSprite(Handle<Sprite> sprite);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnReleased() { Released(); }
  Ref<VUIButton> _button;
};

class VideoPlayerSlider : public VideoPlayerControl {
  DESCRIBED;

 public:
  Event<> DragStarted, DragEnded;
  Event<float> ValueUpdated;  // also when the film moves it
  void SetValue(float ratio);
  void SetSprites(Handle<Sprite> handle, Handle<Sprite> background, Handle<Sprite> fill);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnDragStarted() { DragStarted(); }
  void OnDragEnded() { DragEnded(); }
  void OnValueUpdated(float value) { ValueUpdated(value); }
  Ref<VUISlider> _slider;
};

class VideoPlayerControls : public Component {
  DESCRIBED;

 public:
  Event<> SkipAction, PauseAction, ResumeAction;

  bool IsFullscreenButtonEnabled = false, IsSkipButtonEnabled = false, IsPauseButtonEnabled = false,
       IsVideoSliderEnabled = false;
  float AutoHideDelay = 3;  // 0: they stay
  Handle<Sprite> PlayButtonIdleSprite, PlayButtonPressedSprite;

  void Show(float delay = 0);
  void Hide();
  void SkipVideo();  // if that is allowed

  void PauseHideDelayTimer() { _hideDelayTimer.Pause(); }
  void ResumeHideDelayTimer() { _hideDelayTimer.Resume(); }

  Ref<VideoPlayerSlider> VideoSlider() const { return _videoSlider; }
  void SetSkipButtonSprites(Handle<Sprite> idle, Handle<Sprite> pressed);
  void SetPauseButtonSprites(Handle<Sprite> idle, Handle<Sprite> pressed);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void ShowNow();
  void SetVisible(bool isVisible);
  void OnFullscreenButtonPressed();
  void OnPauseButtonPressed();

  Ref<VideoPlayerButton> _fullscreenButton, _skipButton, _pauseButton;
  Ref<VideoPlayerSlider> _videoSlider;
  Vantor::Utilities::Timer _hideDelayTimer, _showDelayTimer;
  bool _areControlsVisible = false, _isPaused = false;
  Handle<Sprite> _pauseButtonIdleSprite, _pauseButtonPressedSprite;
};
