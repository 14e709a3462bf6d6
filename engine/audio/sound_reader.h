#pragma once
// SoundReader: the samples of one Ogg Vorbis file, from any place on, exact to the sample; or of a film's track, exact
// to a millisecond. One thread at a time.
#include <memory>
#include <span>
#include <vector>

#include "audio/media_decoder.h"

struct SoundInfo {
  int64_t Samples = 0;  // a channel
  int Frequency = 0, Channels = 0;

  bool IsSound() const;  // that can be played
  bool operator==(const SoundInfo&) const = default;
};

class SoundReader {
 public:
  // Reads the headers only; throws a FormatError. Track: -1 for clips, else one of a film's, counted from 0.
  explicit SoundReader(std::shared_ptr<const MediaFile> file, int track = -1);

  const SoundInfo& Info() const { return _info; }

  // Interleaved; silent where the file has nothing or is damaged.
  void Read(int64_t first, std::span<float> samples);

 private:
  int64_t Place() const;  // of the decoded frame; -1 if it does not say
  int64_t DecodedEnd() const { return _first + int64_t(_decoded.size()) / _info.Channels; }
  void Seek(int64_t sample);
  bool DecodeMore();
  void Append();

  MediaDecoder _decoder;
  SoundInfo _info;
  int64_t _lastPage = 0;        // the sample where it begins
  int _tolerance = 0;           // samples by which a place may be rounded
  std::vector<float> _decoded;  // what was decoded last, from _first on
  int64_t _first = 0;
};
