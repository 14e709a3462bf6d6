#pragma once
// AudioClip: a sound that sources play. Authored as Ogg Vorbis, 48 kHz, mono unless it is music.
//
// Short clips are decoded whole when they first play, long ones by the mixer while they play. Of the
// decoded ones those that were played last stay so, 16 MB in all.
#include <memory>
#include <vector>

#include "assets/asset.h"
#include "audio/sound_reader.h"
#include "object/described.h"

struct DecodedSound;

// What a voice needs of a clip; it goes on when the clip is gone.
struct ClipSound {
  static ClipSound Of(Bytes oggVorbis);  // throws a FormatError; any thread

  SoundInfo Info;
  std::shared_ptr<const DecodedSound> Decoded;  // none: read it from the file
  std::shared_ptr<const MediaFile> File;
  int Track = -1;  // of a film
};

class AudioClip : public Asset {
  DESCRIBED;

 public:
  static Handle<AudioClip> Make(std::string name, Bytes oggVorbis);  // throws a FormatError
  AudioClip();
  ~AudioClip() override;
  void Fill(ClipSound sound) { _sound = std::move(sound); }  // by loaders

  double Length() const { return _sound.Info.Frequency ? double(Samples()) / Frequency() : 0; }  // seconds
  int64_t Samples() const { return _sound.Info.Samples; }
  int Frequency() const { return _sound.Info.Frequency; }
  int Channels() const { return _sound.Info.Channels; }

  // Frees the decoded sound. What plays goes on; the next play decodes again.
  void Unload();

  ClipSound Open();              // for a new voice
  static size_t DecodedInUse();  // bytes, of all clips

 private:
  void KeepAsLatest();

  ClipSound _sound;
};

struct DecodedSound {
  explicit DecodedSound(std::vector<float> samples);
  ~DecodedSound();
  DecodedSound(const DecodedSound&) = delete;
  const std::vector<float> Samples;  // interleaved
};
