// VideoPlayerView: the screen of "PLAY_VIDEO", on which films play. It goes with its film.
#include "data/text.h"
#include "device/device.h"
#include "device/host.h"
#include "game/audio_video/video/vantor_video_player.h"
#include "game/audio_video/video/video_player_controls.h"
#include "game/audio_video/video/video_player_view_flow.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/view.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

class VideoPlayerView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void Play(Handle<VideoResource> resource);
  void Skip() { _player->Skip(); }
  void Pause() { _player->Pause(); }
  void Resume() { _player->Resume(); }
  virtual void Close();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void ConfigureControls(const VideoResource& resource);
  Ref<Camera> GetCamera() const;
  void SetBackgroundColor(Color color);
  void ShowBackground(bool isShown);
  Routine CloseWhenInFront();

  void OnErrorReceived(Ref<VideoResource>, VideoPlayerErrorType) { _hasFailed = true; }
  void OnPlaybackStarted(Ref<VideoResource> resource);
  void OnPlaybackCompleted(Ref<VideoResource> resource);
  void OnPlaybackSkipped(Ref<VideoResource> resource);
  void OnSliderDragStarted();
  void OnSliderValueUpdated(float ratio);
  void OnSliderDragEnded();

  Ref<VantorVideoPlayer> _player;
  Handle<VideoResource> _resource;
  Ref<VideoPlayerControls> _controls;
  Ref<Camera> _camera;
  bool _playOnViewLoaded = true;
  bool _hasFailed = false;  // the film: it is over without having been seen
  bool _isDraggingSlider = false, _wasPausedOnDragStart = false;
  float _playbackRatio = 0;
};

TYPE(VideoPlayerView, "Vantor.Video.VideoPlayerView") {
  type.Base<View>();
  type.Field("Player", &VideoPlayerView::_player);
  type.Field("Resource", &VideoPlayerView::_resource);
  type.Field("Controls", &VideoPlayerView::_controls);
  type.Field("Camera", &VideoPlayerView::_camera);
  type.Field("PlayOnViewLoaded", &VideoPlayerView::_playOnViewLoaded);
}

namespace {
struct ReportedFilm {
  const char *Name, *Started, *Completed;
};
constexpr ReportedFilm ReportedFilms[] = {
    {"VantorSplashScreen", "Intro.Vantor_Started", "Intro.Vantor_Completed"},
    {"Intro", "Intro.Game_Started", "Intro.Game_Completed"},
};

const ReportedFilm* ReportOf(const Ref<VideoResource>& film) {
  for (const ReportedFilm& known : ReportedFilms)
    if (film && Compare(film->GetName(), known.Name, TextOrder::IgnoreCase) == 0) return &known;
  return nullptr;
}

void ReportEnd(const Ref<VideoResource>& film, const char* result) {
  if (const ReportedFilm* report = ReportOf(film)) VantorTelemetry::LogEvent(report->Completed, {{"result", result}});
}

bool Offers(const VideoResource& film, VideoResourceControlFlags control) {
  return (int(film.UIControlsMask) & int(control)) != 0;
}
}  // namespace

void VideoPlayerView::OnEnabled() {
  _player->ErrorReceived.Add(this, &VideoPlayerView::OnErrorReceived);
  _player->PlaybackStarted.Add(this, &VideoPlayerView::OnPlaybackStarted);
  _player->PlaybackCompleted.Add(this, &VideoPlayerView::OnPlaybackCompleted);
  _player->PlaybackSkipped.Add(this, &VideoPlayerView::OnPlaybackSkipped);
  Host::Current().Device->KeepAwake(true);
  if (!_controls) return;
  _controls->SkipAction.Add(this, &VideoPlayerView::Skip);
  _controls->PauseAction.Add(this, &VideoPlayerView::Pause);
  _controls->ResumeAction.Add(this, &VideoPlayerView::Resume);
  const Ref<VideoPlayerSlider> slider = _controls->VideoSlider();
  if (!slider) return;
  slider->DragStarted.Add(this, &VideoPlayerView::OnSliderDragStarted);
  slider->ValueUpdated.Add(this, &VideoPlayerView::OnSliderValueUpdated);
  slider->DragEnded.Add(this, &VideoPlayerView::OnSliderDragEnded);
}

void VideoPlayerView::OnDisabled() {
  Host::Current().Device->KeepAwake(false);
  ShowBackground(false);
  if (_player) {
    _player->ErrorReceived.RemoveAll(this);
    for (auto* event : {&_player->PlaybackStarted, &_player->PlaybackCompleted, &_player->PlaybackSkipped})
      event->RemoveAll(this);
  }
  if (!_controls) return;
  for (auto* event : {&_controls->SkipAction, &_controls->PauseAction, &_controls->ResumeAction})
    event->RemoveAll(this);
  const Ref<VideoPlayerSlider> slider = _controls->VideoSlider();
  if (!slider) return;
  slider->DragStarted.RemoveAll(this);
  slider->ValueUpdated.RemoveAll(this);
  slider->DragEnded.RemoveAll(this);
}

void VideoPlayerView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  if (const auto* callbacks = parameters.Find<VideoPlayerCallbacks>("CALLBACKS")) _player->Add(*callbacks);
  if (parameters.Find("RESOURCE")) {
    const auto* resource = parameters.Find<Handle<VideoResource>>("RESOURCE");
    _resource = resource ? *resource : nullptr;
  }
  if (_playOnViewLoaded) Play(_resource);
}

void VideoPlayerView::Play(Handle<VideoResource> resource) {
  if (!resource) {
    Log::Warning("There is no film to play", this);
    return _player->PlaybackCompleted(nullptr);
  }
  ConfigureControls(*resource);
  SetBackgroundColor(resource->BackgroundColor);
  _hasFailed = false;
  _player->Play(resource);
}

void VideoPlayerView::ConfigureControls(const VideoResource& resource) {
  if (!_controls) return;
  using Flags = VideoResourceControlFlags;
  const bool isSkippable = resource.IsSkippable();
  _controls->AutoHideDelay = resource.UIControlsHideDelay;
  _controls->IsPauseButtonEnabled = Offers(resource, Flags::PauseButton);
  _controls->IsFullscreenButtonEnabled = isSkippable && Offers(resource, Flags::FullscreenButton);
  _controls->IsSkipButtonEnabled = isSkippable && Offers(resource, Flags::SkipButton);
  _controls->IsVideoSliderEnabled = Offers(resource, Flags::Slider);
  _controls->SetSkipButtonSprites(resource.SkipButtonSprite, resource.SkipButtonSpriteOnPress);
  _controls->SetPauseButtonSprites(resource.PauseButtonSprite, resource.PauseButtonSpriteOnPress);
  _controls->PlayButtonIdleSprite = resource.PlayButtonSprite;
  _controls->PlayButtonPressedSprite = resource.PlayButtonSpriteOnPress;
  if (const auto slider = _controls->VideoSlider())
    slider->SetSprites(resource.SliderHandleSprite, resource.SliderBackgroundSprite, resource.SliderFillSprite);
  if (resource.IsUIVisibleOnPlaybackStart) _controls->Show(resource.UIControlsShowDelay);
}

Ref<Camera> VideoPlayerView::GetCamera() const {
  return _camera || CameraManager::IsInstanceNull() ? _camera : CameraManager::Instance().GUICamera();
}

void VideoPlayerView::SetBackgroundColor(Color color) {
  if (const Ref<Camera> camera = GetCamera()) camera->Background = color;
}

// Not before the film's first picture, or the screen would flash.
void VideoPlayerView::ShowBackground(bool isShown) {
  if (const Ref<Camera> camera = GetCamera())
    camera->Clear = isShown && camera->Background.A > 0 ? ClearMode::Color : ClearMode::Depth;
}

void VideoPlayerView::OnUpdate() {
  const Ref<VideoPlayerSlider> slider = _controls ? _controls->VideoSlider() : Ref<VideoPlayerSlider>();
  if (slider && !_isDraggingSlider) slider->SetValue(_player->NormalizedTime());
}

void VideoPlayerView::OnPlaybackStarted(Ref<VideoResource> resource) {
  ShowBackground(true);
  if (const ReportedFilm* report = ReportOf(resource)) VantorTelemetry::LogEvent(report->Started);
}

void VideoPlayerView::OnPlaybackCompleted(Ref<VideoResource> resource) {
  if (!_hasFailed) ReportEnd(resource, "not skipped");
  Close();
}

void VideoPlayerView::OnPlaybackSkipped(Ref<VideoResource> resource) {
  ReportEnd(resource, "skipped");
  Close();
}

// By the flow, which then gives the focus back to the screen below.
void VideoPlayerView::Close() { StartRoutine(CloseWhenInFront()); }

Routine VideoPlayerView::CloseWhenInFront() {
  co_await VideoPlayerViewFlow::UntilInFront(*this);
  VideoPlayerViewFlow::TriggerAction("CLOSE", {});
}

void VideoPlayerView::OnSliderDragStarted() {
  _isDraggingSlider = true;
  _controls->PauseHideDelayTimer();
  _playbackRatio = _player->NormalizedTime();
  _wasPausedOnDragStart = _player->IsPaused();
  if (!_wasPausedOnDragStart) Pause();
}

void VideoPlayerView::OnSliderValueUpdated(float ratio) {
  if (_isDraggingSlider) _playbackRatio = ratio;
}

void VideoPlayerView::OnSliderDragEnded() {
  _isDraggingSlider = false;
  _controls->ResumeHideDelayTimer();
  _player->SetNormalizedTime(_playbackRatio);
  if (!_wasPausedOnDragStart) Resume();
}
