#pragma once
// SoundReader: the samples of one Ogg Vorbis file in memory, from any place on, exact to the sample. One thread at a
// time.
#include <memory>
#include <span>
#include <vector>

#include "data/bytes.h"

struct SoundInfo {
  int64_t Samples = 0;  // a channel
  int Frequency = 0, Channels = 0;
};

class SoundReader {
 public:
  explicit SoundReader(std::shared_ptr<const Bytes> file);  // throws a FormatError; reads the headers only
  ~SoundReader();

  const SoundInfo& Info() const { return _info; }

  // Interleaved; silent where the file has nothing or is damaged.
  void Read(int64_t first, std::span<float> samples);

 private:
  struct Decoder;
  int64_t DecodedEnd() const { return _first + int64_t(_decoded.size()) / _info.Channels; }
  void Seek(int64_t sample);
  bool DecodeMore();
  void Append();

  std::unique_ptr<Decoder> _decoder;
  SoundInfo _info;
  int64_t _lastPage = 0;        // the sample where it begins
  std::vector<float> _decoded;  // what was decoded last, from _first on
  int64_t _first = 0;
};
