#pragma once
// VantorVideoPlayer: every film of the game. It sends an authored film to its two targets, in the language that is
// spoken, counts how often it was seen to its end, and holds it while another window is in front.
//
//   player->PlaybackCompleted.Add(this, &Cinema::OnOver);       // also when the film cannot be played
//   player->Play(film);
//
// Who has no player of his own shows the film on a screen that comes and goes with it:
//
//   VideoPlayerCallbacks callbacks;
//   callbacks.PlaybackCompleted.Add(this, &Cinema::OnOver);
//   VantorVideoPlayer::TriggerVideoView(film, callbacks);
#include "game/audio_video/video/video_resource.h"
#include "object/event.h"
#include "scene/component.h"

class AudioTarget;
class VideoTarget;

enum class VideoPlayerErrorType { None = 0, Unknown = 1 };

// What a player tells, always with the film that it is about.
struct VideoPlayerCallbacks {
  using Film = Ref<VideoResource>;
  Event<Film, VideoPlayerErrorType> ErrorReceived;
  Event<Film, int64_t> FrameReady;  // the first picture; each one if the film asks for it
  Event<Film> FrameDropped, PlaybackCompleted, PlaybackLooped, PlaybackSkipped, PlaybackStarted, PrepareCompleted,
      SeekCompleted;

  void Add(const VideoPlayerCallbacks& others);
};

class VantorVideoPlayer : public Component, public VideoPlayerCallbacks {
  DESCRIBED;

 public:
  void Prepare(Handle<VideoResource> resource);  // opens it, without playing
  void Play(Handle<VideoResource> resource);
  void Pause();
  void Resume();
  void Stop();
  void Skip();

  bool IsPlaying() const { return _player && _player->IsPlaying(); }
  bool IsPrepared() const { return _player && _player->IsPrepared(); }
  bool IsPaused() const { return _player && _player->IsPaused(); }
  int64_t Frame() const { return _player ? _player->Frame() : 0; }
  float NormalizedTime() const;  // 0 to 1; 0 for a film that comes from an address
  void SetNormalizedTime(float ratio);

  static bool TriggerVideoView(Handle<VideoResource> resource,
                               const VideoPlayerCallbacks& callbacks);  // false: it will not
  static int GetLocalizedAudioTrackIndex(const VideoResource& resource, int defaultValue);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool SetUp(Handle<VideoResource> resource);
  void ConfigurePlayer();
  void ConfigureAudioOutput();
  void ConfigureVideoOutput();

  void OnFailed(const std::string& message);
  void OnFrameDropped() { FrameDropped(_resource); }
  void OnFrameReady(int64_t frame);
  void OnEndReached();
  void OnPrepared() { PrepareCompleted(_resource); }
  void OnSeeked();
  void OnStarted();
  void OnFocusChanged(bool hasFocus);

  Ref<AudioTarget> _audioTarget;
  Ref<VideoTarget> _videoTarget;
  Ref<VideoPlayer> _player;
  Handle<VideoResource> _resource;
};
