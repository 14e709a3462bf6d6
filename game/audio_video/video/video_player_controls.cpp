#include "game/audio_video/video/video_player_controls.h"

#include "game/ui/buttons/vui_button.h"
#include "game/ui/widgets/graphic_fader.h"
#include "game/ui/widgets/vui_slider.h"
#include "object/type.h"

TYPE(VideoPlayerControl, "Vantor.Video.VideoPlayerControl") {
  type.Base<Component>();
  type.Field("GraphicFader", &VideoPlayerControl::_graphicFader);
}
TYPE(VideoPlayerButton, "Vantor.Video.VideoPlayerButton") {
  type.Base<VideoPlayerControl>();
  type.Field("Button", &VideoPlayerButton::_button);
}
TYPE(VideoPlayerSlider, "Vantor.Video.VideoPlayerSlider") {
  type.Base<VideoPlayerControl>();
  type.Field("Slider", &VideoPlayerSlider::_slider);
}
TYPE(VideoPlayerControls, "Vantor.Video.VideoPlayerControls") {
  type.Base<Component>();
  type.Field("FullscreenButton", &VideoPlayerControls::_fullscreenButton);
  type.Field("SkipButton", &VideoPlayerControls::_skipButton);
  type.Field("PauseButton", &VideoPlayerControls::_pauseButton);
  type.Field("VideoSlider", &VideoPlayerControls::_videoSlider);
  type.Method("SkipVideo", &VideoPlayerControls::SkipVideo);
}

void VideoPlayerControl::SetShown(bool isShown) {
  if (_graphicFader) isShown ? _graphicFader->FadeIn() : _graphicFader->FadeOut();
}

// ---- Button ----

void VideoPlayerButton::OnEnabled() {
  if (_button) _button->Released.Add(this, &VideoPlayerButton::OnReleased);
}

void VideoPlayerButton::OnDisabled() {
  if (_button) _button->Released.Remove(this, &VideoPlayerButton::OnReleased);
}

void VideoPlayerButton::SetIdleSprite(Handle<Sprite> sprite) {
  const Ref<Image> image = _button ? _button->Target().As<Image>() : Ref<Image>();
  if (image && sprite) image->SetPicture(std::move(sprite));
}

void VideoPlayerButton::SetPressedSprite(Handle<Sprite> sprite) {
  if (!_button || !sprite) return;
  _button->Sprites.Pressed = std::move(sprite);
  _button->SetLook(StateLook::Sprites);
}

// ---- Slider ----

void VideoPlayerSlider::OnEnabled() {
  if (!_slider) return;
  _slider->DragStarted.Add(this, &VideoPlayerSlider::OnDragStarted);
  _slider->DragEnded.Add(this, &VideoPlayerSlider::OnDragEnded);
  _slider->ValueUpdated.Add(this, &VideoPlayerSlider::OnValueUpdated);
}

void VideoPlayerSlider::OnDisabled() {
  if (!_slider) return;
  _slider->DragStarted.Remove(this, &VideoPlayerSlider::OnDragStarted);
  _slider->DragEnded.Remove(this, &VideoPlayerSlider::OnDragEnded);
  _slider->ValueUpdated.Remove(this, &VideoPlayerSlider::OnValueUpdated);
}

void VideoPlayerSlider::SetValue(float ratio) {
  if (_slider) _slider->SetValue(ratio);
}

void VideoPlayerSlider::SetSprites(Handle<Sprite> handle, Handle<Sprite> background, Handle<Sprite> fill) {
  if (!_slider) return;
  _slider->SetHandleImage(std::move(handle));
  _slider->SetBackgroundImage(std::move(background));
  _slider->SetFillImage(std::move(fill));
}

// ---- All of them ----

void VideoPlayerControls::OnEnabled() {
  if (_fullscreenButton) _fullscreenButton->Released.Add(this, &VideoPlayerControls::OnFullscreenButtonPressed);
  if (_skipButton) _skipButton->Released.Add(this, &VideoPlayerControls::SkipVideo);
  if (_pauseButton) _pauseButton->Released.Add(this, &VideoPlayerControls::OnPauseButtonPressed);
}

void VideoPlayerControls::OnDisabled() {
  for (const Ref<VideoPlayerButton>& button : {_fullscreenButton, _skipButton, _pauseButton})
    if (button) button->Released.RemoveAll(this);
}

void VideoPlayerControls::OnUpdate() {
  _hideDelayTimer.Update();
  _showDelayTimer.Update();
}

void VideoPlayerControls::Show(float delay) {
  if (delay <= 0) return ShowNow();
  _showDelayTimer.OnDone = [this] { ShowNow(); };
  _showDelayTimer.Start(delay);
}

void VideoPlayerControls::ShowNow() {
  SetVisible(true);
  if (AutoHideDelay <= 0) return;
  _hideDelayTimer.OnDone = [this] { Hide(); };
  _hideDelayTimer.Start(AutoHideDelay);
}

void VideoPlayerControls::Hide() { SetVisible(false); }

void VideoPlayerControls::SetVisible(bool isVisible) {
  _areControlsVisible = isVisible;
  if (_skipButton) _skipButton->SetShown(isVisible && IsSkipButtonEnabled);
  if (_pauseButton) _pauseButton->SetShown(isVisible && IsPauseButtonEnabled);
  if (_videoSlider) _videoSlider->SetShown(isVisible && IsVideoSliderEnabled);
}

void VideoPlayerControls::OnFullscreenButtonPressed() {
  const bool hasAny = IsSkipButtonEnabled || IsPauseButtonEnabled || IsVideoSliderEnabled;
  if (!_areControlsVisible && hasAny) {
    _showDelayTimer.Stop();
    ShowNow();
  } else if (IsFullscreenButtonEnabled) {
    SkipAction();
  }
}

void VideoPlayerControls::SkipVideo() {
  if (IsSkipButtonEnabled) SkipAction();
}

void VideoPlayerControls::OnPauseButtonPressed() {
  _isPaused = !_isPaused;
  if (_pauseButton) {
    _pauseButton->SetIdleSprite(_isPaused ? PlayButtonIdleSprite : _pauseButtonIdleSprite);
    _pauseButton->SetPressedSprite(_isPaused ? PlayButtonPressedSprite : _pauseButtonPressedSprite);
  }
  _isPaused ? PauseAction() : ResumeAction();
}

void VideoPlayerControls::SetSkipButtonSprites(Handle<Sprite> idle, Handle<Sprite> pressed) {
  if (!_skipButton) return;
  _skipButton->SetIdleSprite(std::move(idle));
  _skipButton->SetPressedSprite(std::move(pressed));
}

void VideoPlayerControls::SetPauseButtonSprites(Handle<Sprite> idle, Handle<Sprite> pressed) {
  _pauseButtonIdleSprite = std::move(idle);
  _pauseButtonPressedSprite = std::move(pressed);
  if (!_pauseButton) return;
  _pauseButton->SetIdleSprite(_pauseButtonIdleSprite);
  _pauseButton->SetPressedSprite(_pauseButtonPressedSprite);
}
