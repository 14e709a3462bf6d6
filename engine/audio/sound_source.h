#pragma once
// SoundSource: what a SoundReader decodes, piece after piece. One thread at a time.
#include <cstdint>
#include <memory>
#include <optional>

class MediaFile;

struct SoundInfo {
  int64_t Samples = 0;  // a channel
  int Frequency = 0, Channels = 0;

  bool IsSound() const;  // that can be played
  bool operator==(const SoundInfo&) const = default;
};

struct SoundPiece {
  int64_t First = -1;  // sample; -1: it does not say
  int64_t Count = 0;
  const float* const* Channels = nullptr;  // until the next one
};

class SoundSource {
 public:
  static std::unique_ptr<SoundSource> OfClip(std::shared_ptr<const MediaFile> file);             // Ogg Vorbis
  static std::unique_ptr<SoundSource> OfFilm(std::shared_ptr<const MediaFile> file, int track);  // counted from 0
  virtual ~SoundSource() = default;

  const SoundInfo& Info() const { return _info; }
  int Tolerance() const { return _tolerance; }  // samples by which a place may be rounded

  virtual void Seek(int64_t sample) = 0;         // there, or a little before
  virtual std::optional<SoundPiece> Next() = 0;  // none at the end; what is damaged is passed over

 protected:
  SoundInfo _info;
  int _tolerance = 0;
};
