#pragma once
// AudioAsset: an authored sound. The build makes one of each clip in sounds/, and a collection of clips that differ
// only in their number; what is to sound otherwise is written by hand, as sounds/toys/tick.asset.json:
//
//   { "type": "AudioResourceAsset", "Resource": { "Clip": "sounds/toys/tick_loop", "IsLooping": true, ... } }
//
//   tick->Play(clock->GetComponent<AudioSource>());
#include "game/audio_video/sounds/audio_resource.h"

class AudioAsset : public Asset, public IAudioResource {
  DESCRIBED;

 public:
  virtual IAudioResource& Resource() = 0;
  virtual const IAudioResource& Resource() const = 0;
  virtual Handle<AudioAsset> MakeOwnCopy() const { return CopyAsset(*this); }  // plays and stops by itself

  Event<Ref<IAudioResource>>& PlaybackEnded() override { return Resource().PlaybackEnded(); }
  const std::string& ID() const override { return Resource().ID(); }  // the asset's name
  void SetID(std::string id) override { Resource().SetID(std::move(id)); }
  void Play(Ref<AudioSource> settings) override { Resource().Play(settings); }
  void Stop() override { Resource().Stop(); }
  std::optional<double> Time() const override { return Resource().Time(); }
  void SetTime(double seconds) override { Resource().SetTime(seconds); }

 protected:
  void OnLoaded() override { SetID(Name()); }
};

class AudioResourceAsset : public AudioAsset {
  DESCRIBED;

 public:
  AudioResource& Resource() override { return _resource; }
  const AudioResource& Resource() const override { return _resource; }

 private:
  AudioResource _resource;
};

class AudioCollectionAsset : public AudioAsset {
  DESCRIBED;

 public:
  AudioCollectionResource& Resource() override { return _resource; }
  const AudioCollectionResource& Resource() const override { return _resource; }
  Handle<AudioAsset> MakeOwnCopy() const override;

 private:
  AudioCollectionResource _resource;
};
