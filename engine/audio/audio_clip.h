#pragma once
// AudioClip: a sound that sources play. Authored as Ogg Vorbis, 48 kHz, mono unless it is music.
//
// The mixer decodes clips while they play. Short ones are decoded whole in the background when they first play, and of
// those the ones that were played last stay so, 16 MB in all.
#include <memory>
#include <vector>

#include "assets/asset.h"
#include "audio/sound_reader.h"
#include "loop/request.h"
#include "object/described.h"

struct DecodedSound;

// What a voice needs of a clip; it goes on when the clip is gone.
struct ClipSound {
  static ClipSound Of(Bytes oggVorbis);  // throws a FormatError; any thread
  // What the build has found out stands behind the sound, so that a room with a hundred of them opens no decoder.
  static Bytes Pack(Bytes oggVorbis);  // throws a FormatError
  static ClipSound Unpack(Bytes packed);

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

  ClipSound Open();              // for a new voice; decoded once that has been done
  static size_t DecodedInUse();  // bytes, of all clips

 private:
  void TakeDecoded();
  void KeepAsLatest();

  ClipSound _sound;
  Request<std::shared_ptr<const DecodedSound>> _decoding;
};

struct DecodedSound {
  explicit DecodedSound(const ClipSound& sound);  // any thread
  ~DecodedSound();
  DecodedSound(const DecodedSound&) = delete;
  const std::vector<float> Samples;  // interleaved
};
