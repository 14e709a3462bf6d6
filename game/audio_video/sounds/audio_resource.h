#pragma once
// What can be played by name: a sound with its place in the mixer, or several that take turns. Authored as assets
// (audio_asset.h).
#include <optional>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "game/core/values/shuffle_bag.h"
#include "object/described.h"
#include "object/event.h"

class AudioAsset;
class AudioClip;
class AudioSource;
class IAudioService;
class LoopingAudio;

class IAudioResource {
 public:
  virtual ~IAudioResource() = default;
  // It has played to its end, or there was nothing to play. Not for loops, nor for what was stopped.
  virtual Event<Ref<IAudioResource>>& PlaybackEnded() = 0;
  virtual const std::string& ID() const = 0;
  virtual void SetID(std::string id) = 0;
  virtual void Play(Ref<AudioSource> settings) = 0;  // none: it comes from no place in particular
  virtual void Stop() = 0;
  // Where a loop is, in seconds; none while there is no sound of it. Sounds that play once have none.
  virtual std::optional<double> Time() const { return std::nullopt; }
  virtual void SetTime(double seconds) {}
};

class AudioResource : public Object, public IAudioResource {
  DESCRIBED;

 public:
  Event<Ref<IAudioResource>>& PlaybackEnded() override { return _playbackEnded; }
  const std::string& ID() const override { return _id; }
  void SetID(std::string id) override { _id = std::move(id); }
  void SetClip(Handle<AudioClip> clip) { _clip = std::move(clip); }
  void Play(Ref<AudioSource> settings) override;
  void Stop() override;
  std::optional<double> Time() const override;
  void SetTime(double seconds) override;

 private:
  void OnPlaybackEnded(Ref<IAudioService> service, Ref<AudioSource> source);

  Event<Ref<IAudioResource>> _playbackEnded;
  std::string _id, _mixerGroupID = "StageSFX";
  Handle<AudioClip> _clip, _loopBeginClip, _loopEndClip;  // the last two once, before and after the loop
  bool _isLooping = false;
  int32_t _maxConcurrentCount = -1;
  float _fadeInDuration = 0, _fadeOutDuration = 0;
  Ref<AudioSource> _currentAudioSource;
  bool _awaitsEnd = false;
  std::shared_ptr<LoopingAudio> _currentLoopingAudio;
};

enum class SelectionType { Sequential, Shuffle, Random };

class AudioCollectionResource : public Object, public IAudioResource {
  DESCRIBED;

 public:
  Event<Ref<IAudioResource>>& PlaybackEnded() override { return _playbackEnded; }  // with the one that has ended
  const std::string& ID() const override { return _id; }
  void SetID(std::string id) override { _id = std::move(id); }
  void Play(Ref<AudioSource> settings) override;
  void Stop() override;

  void SetResources(std::vector<Handle<AudioAsset>> resources) { _resources = std::move(resources); }
  void OwnResources();  // copies them, so that nobody else stops them or hears their end

 private:
  Handle<AudioAsset> Pick();
  void OnPlaybackEnded(Ref<IAudioResource> resource);

  Event<Ref<IAudioResource>> _playbackEnded;
  std::string _id;
  SelectionType _selectionType = SelectionType::Sequential;
  std::vector<Handle<AudioAsset>> _resources;
  bool _randomizeSequenceIndex = false;
  ShuffleBag<Handle<AudioAsset>> _shuffleBag;
  int _currentSelection = 0;
};
