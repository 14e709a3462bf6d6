#pragma once
// SoundReader: the samples of one Ogg Vorbis file, from any place on, exact to the sample; or of a film's track, exact
// to a millisecond. One thread at a time.
#include <span>
#include <vector>

#include "audio/media_file.h"
#include "audio/sound_source.h"

class SoundReader {
 public:
  // Reads the headers only; throws a FormatError. Track: -1 for clips, else one of a film's, counted from 0.
  explicit SoundReader(std::shared_ptr<const MediaFile> file, int track = -1);

  const SoundInfo& Info() const { return _source->Info(); }

  // Interleaved; silent where the file has nothing or is damaged.
  void Read(int64_t first, std::span<float> samples);

 private:
  int64_t DecodedEnd() const { return _first + int64_t(_decoded.size()) / Info().Channels; }
  void Seek(int64_t sample);
  void Append(const SoundPiece& piece);

  std::unique_ptr<SoundSource> _source;
  std::vector<float> _decoded;  // what was decoded last, from _first on
  int64_t _first = 0;
};
