#pragma once
// AudioPlayer: the sounds of a thing.
//
//   "AudioPlayer": { "AudioAssets": ["sounds/house/door_open", "sounds/house/door_close"], "AudioSourceTemplate": "." }
//   "wire": [{ "on": "Container.Opened", "call": "AudioPlayer.PlayWithIndex", "with": 0 }]
//
// It plays copies of its own: what others do with the same sounds does not touch them.
#include "game/audio_video/sounds/audio_asset.h"
#include "scene/component.h"

class AudioPlayer : public Component {
  DESCRIBED;

 public:
  void PlayWithIndex(int32_t resourceIndex);  // the nearest that there is
  void PlayWithID(const std::string& id);
  void PlayResource(Ref<IAudioResource> resource);  // any
  void PlayRandom();
  void PlaySequential();
  void Stop();
  void StopResource(Ref<IAudioResource> resource);

 protected:
  void OnWake() override;
  void OnStart() override { _didStart = true; }
  void OnDestroyed() override { Stop(); }

 private:
  bool MayPlay() const;
  void Initialize();
  void Play(IAudioResource& resource);
  void OnPlaybackEnded(Ref<IAudioResource> resource);

  std::vector<Handle<AudioAsset>> _audioAssets;
  Ref<AudioSource> _audioSourceTemplate;  // how they sound, and where; none: where the thing stood as they began
  Event<Ref<IAudioResource>> _playbackEnded;
  bool _randomizeStartingIndex = false;
  bool _ignorePlayCallsBeforeStart = true;  // a thing that is found as it was left makes no noise
  bool _ignorePlayCallsWhenAlreadyPlaying = false;
  int _lastIndex = 0;
  bool _didInitialize = false, _didStart = false, _isPlaying = false;
};
