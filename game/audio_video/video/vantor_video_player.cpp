#include "game/audio_video/video/vantor_video_player.h"

#include <algorithm>

#include "audio/audio_clip.h"
#include "device/app.h"
#include "game/audio_video/video/video_player_view_flow.h"
#include "game/audio_video/video/video_targets.h"
#include "game/content/localization/codes.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

TYPE(VantorVideoPlayer, "Vantor.Video.VantorVideoPlayer") {
  type.Base<Component>();
  type.Field("AudioTarget", &VantorVideoPlayer::_audioTarget);
  type.Field("VideoTarget", &VantorVideoPlayer::_videoTarget);
  type.Field("Player", &VantorVideoPlayer::_player);
  type.Event("PlaybackStarted", &VantorVideoPlayer::PlaybackStarted);
  type.Event("PlaybackCompleted", &VantorVideoPlayer::PlaybackCompleted);
  type.Method("Play", &VantorVideoPlayer::Play);
  type.Method("Stop", &VantorVideoPlayer::Stop);
}

void VideoPlayerCallbacks::Add(const VideoPlayerCallbacks& others) {
  ErrorReceived.Add(others.ErrorReceived);
  FrameReady.Add(others.FrameReady);
  FrameDropped.Add(others.FrameDropped);
  PlaybackCompleted.Add(others.PlaybackCompleted);
  PlaybackLooped.Add(others.PlaybackLooped);
  PlaybackSkipped.Add(others.PlaybackSkipped);
  PlaybackStarted.Add(others.PlaybackStarted);
  PrepareCompleted.Add(others.PrepareCompleted);
  SeekCompleted.Add(others.SeekCompleted);
}

void VantorVideoPlayer::OnEnabled() {
  App::FocusChanged.Add(this, &VantorVideoPlayer::OnFocusChanged);
  if (_audioTarget) _audioTarget->Modified.Add(this, &VantorVideoPlayer::ConfigureAudioOutput);
  if (_videoTarget) _videoTarget->Modified.Add(this, &VantorVideoPlayer::ConfigureVideoOutput);
  if (!_player) return;
  _player->Failed.Add(this, &VantorVideoPlayer::OnFailed);
  _player->FrameDropped.Add(this, &VantorVideoPlayer::OnFrameDropped);
  _player->FrameReady.Add(this, &VantorVideoPlayer::OnFrameReady);
  _player->EndReached.Add(this, &VantorVideoPlayer::OnEndReached);
  _player->Prepared.Add(this, &VantorVideoPlayer::OnPrepared);
  _player->Seeked.Add(this, &VantorVideoPlayer::OnSeeked);
  _player->Started.Add(this, &VantorVideoPlayer::OnStarted);
}

void VantorVideoPlayer::OnDisabled() {
  App::FocusChanged.RemoveAll(this);
  if (_audioTarget) _audioTarget->Modified.RemoveAll(this);
  if (_videoTarget) _videoTarget->Modified.RemoveAll(this);
  if (!_player) return;
  for (Event<>* event :
       {&_player->FrameDropped, &_player->EndReached, &_player->Prepared, &_player->Seeked, &_player->Started})
    event->RemoveAll(this);
  _player->Failed.RemoveAll(this);
  _player->FrameReady.RemoveAll(this);
}

void VantorVideoPlayer::Prepare(Handle<VideoResource> resource) {
  if (SetUp(std::move(resource))) _player->Prepare();
}

void VantorVideoPlayer::Play(Handle<VideoResource> resource) {
  if (SetUp(std::move(resource))) _player->Play();
}

bool VantorVideoPlayer::SetUp(Handle<VideoResource> resource) {
  _resource = std::move(resource);
  if (!_player || !_resource) return false;
  ConfigurePlayer();
  ConfigureAudioOutput();
  ConfigureVideoOutput();
  return true;
}

void VantorVideoPlayer::ConfigurePlayer() {
  if (_resource->Source == VideoSource::Clip) {
    _player->SetClip(_resource->GetVideoClip());
  } else {
    _player->SetAddress(_resource->Url);
  }
  _player->Fit = _resource->AspectRatio;
  _player->Narrowest = _resource->Narrowest;
  _player->Loop = _resource->IsLooping;
  _player->Speed = _resource->PlaybackSpeed;
  _player->FollowsGame = _resource->TimeSource == VideoTimeSource::GameTime;
  _player->SendFrameReady = true;  // at least once, for the target's size
  if (_resource->StartTime > 0 || _player->IsPlaying()) _player->SetTime(_resource->StartTime);
}

void VantorVideoPlayer::ConfigureAudioOutput() {
  if (!_player || !_audioTarget || !_resource) return;
  const auto& tracks = _resource->AudioTracks();
  const size_t track = size_t(GetLocalizedAudioTrackIndex(*_resource, 0));
  const float volume = track < tracks.size() ? tracks[track].Volume : 1;
  _audioTarget->Hear(*_player, int(track), volume * _audioTarget->Volume(), _resource->AudioClip);
}

void VantorVideoPlayer::ConfigureVideoOutput() {
  if (_player && _videoTarget) _videoTarget->Show(*_player);
}

void VantorVideoPlayer::Pause() {
  if (_player) _player->Pause();
  if (_audioTarget) _audioTarget->OnPlaybackPaused();
}

void VantorVideoPlayer::Resume() {
  if (_player) _player->Play();
  if (_audioTarget) _audioTarget->OnPlaybackResumed();
}

void VantorVideoPlayer::Stop() {
  if (_player) _player->Stop();
  if (_audioTarget) _audioTarget->OnPlaybackStopped();
}

void VantorVideoPlayer::Skip() {
  Stop();
  PlaybackSkipped(_resource);
}

float VantorVideoPlayer::NormalizedTime() const {
  const Handle<VideoClip> clip = _player && _resource ? _resource->GetVideoClip() : nullptr;
  return clip && clip->Length() > 0 ? float(std::clamp(_player->Time() / clip->Length(), 0.0, 1.0)) : 0;
}

void VantorVideoPlayer::SetNormalizedTime(float ratio) {
  const Handle<VideoClip> clip = _player && _resource ? _resource->GetVideoClip() : nullptr;
  if (clip) _player->SetTime(clip->Length() * double(std::clamp(ratio, 0.0f, 1.0f)));
}

// Nobody may wait for a film that cannot be played: it counts as over, though not as seen.
void VantorVideoPlayer::OnFailed(const std::string& message) {
  const Handle<VideoResource> resource = _resource;
  ErrorReceived(resource, message.empty() ? VideoPlayerErrorType::None : VideoPlayerErrorType::Unknown);
  if (_audioTarget) _audioTarget->OnPlaybackEnded();
  PlaybackCompleted(resource);
}

void VantorVideoPlayer::OnFrameReady(int64_t frame) {
  _player->SendFrameReady = _resource && _resource->SendFrameReadyEvents;
  const Handle<Texture> picture = _player->GetTexture();
  if (_resource && _videoTarget)
    _videoTarget->Resize(Vec2(picture->Width(), picture->Height()), _resource->AspectRatio);
  FrameReady(_resource, frame);
}

void VantorVideoPlayer::OnEndReached() {
  if (_resource) _resource->SetViewCount(_resource->GetViewCount() + 1);
  if (_player->Loop) return PlaybackLooped(_resource);
  if (_audioTarget) _audioTarget->OnPlaybackEnded();
  PlaybackCompleted(_resource);
}

void VantorVideoPlayer::OnSeeked() {
  if (_audioTarget) _audioTarget->OnPlaybackPositionModified(NormalizedTime());
  SeekCompleted(_resource);
}

void VantorVideoPlayer::OnStarted() {
  if (_audioTarget) _audioTarget->OnPlaybackStarted();
  PlaybackStarted(_resource);
}

// A window may get its focus after the film has begun: only losing it pauses.
void VantorVideoPlayer::OnFocusChanged(bool hasFocus) {
  if (hasFocus && IsPaused()) Resume();
  if (!hasFocus && IsPlaying()) Pause();
}

bool VantorVideoPlayer::TriggerVideoView(Handle<VideoResource> resource, const VideoPlayerCallbacks& callbacks) {
  return VideoPlayerViewFlow::TriggerAction("PLAY_VIDEO", {{"CALLBACKS", callbacks}, {"RESOURCE", resource}});
}

int VantorVideoPlayer::GetLocalizedAudioTrackIndex(const VideoResource& resource, int defaultValue) {
  const Ref<ILocalizationService> localization = CoreServices::Get<ILocalizationService>();
  if (!localization || !localization->GetLocale()) return defaultValue;
  std::vector<std::string> names = {localization->GetLocale().ID()};
  for (const Locale& locale : localization->GetFallbacks(localization->GetLocale())) {
    const Language& language = locale.GetLanguage();
    names.emplace_back(Codes::Name(CodeList::LanguageAlpha3B, language.Alpha3B));
    names.emplace_back(Codes::Name(CodeList::LanguageAlpha3T, language.Alpha3T));
  }
  for (const std::string& name : names)
    if (const int track = resource.GetAudioLanguageIndex(name); track != VideoResource::IndexNotFound) return track;
  return defaultValue;
}
