#include "audio/sound_reader.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int64_t SeekMargin = 4096;  // a seek in a film may land late by a packet or two
constexpr int64_t Overlap = 16;
constexpr float Loudest = 4;  // decoded sound may pass full scale a little; what goes beyond this is damage
}  // namespace

bool SoundInfo::IsSound() const {
  return Samples > 0 && Frequency >= 8000 && Frequency <= 192000 && Channels >= 1 && Channels <= 2;
}

SoundReader::SoundReader(std::shared_ptr<const MediaFile> file, int track)
    : _source(track < 0 ? SoundSource::OfClip(std::move(file)) : SoundSource::OfFilm(std::move(file), track)) {}

void SoundReader::Read(int64_t first, std::span<float> samples) {
  const int channels = Info().Channels;
  std::fill(samples.begin(), samples.end(), 0.0f);
  const int64_t end = std::min(first + int64_t(samples.size()) / channels, Info().Samples);
  if (first >= end) return;

  if (first < _first || first > DecodedEnd() + Info().Frequency) Seek(first);
  while (true) {
    const int64_t from = std::max(first, _first), to = std::min(end, DecodedEnd());
    if (from < to)
      std::copy_n(_decoded.begin() + (from - _first) * channels, (to - from) * channels,
                  samples.begin() + (from - first) * channels);
    // The next reading may begin a little before this one's end: sounds at another speed need their neighbours.
    const int64_t passed = std::clamp<int64_t>(to - Overlap - _first, 0, DecodedEnd() - _first);
    _decoded.erase(_decoded.begin(), _decoded.begin() + passed * channels);
    _first += passed;
    if (DecodedEnd() >= end) return;
    const std::optional<SoundPiece> piece = _source->Next();
    if (!piece) return;
    Append(*piece);
  }
}

void SoundReader::Seek(int64_t sample) {
  for (int64_t margin = SeekMargin;; margin *= 8) {
    const int64_t aim = std::max<int64_t>(0, sample - margin);
    _source->Seek(aim);
    _decoded.clear();
    const std::optional<SoundPiece> piece = _source->Next();
    const bool isPlaced = piece && piece->First >= 0 && piece->First <= sample;
    if (!isPlaced && aim > 0) continue;  // damaged there
    _first = isPlaced ? piece->First : 0;
    if (piece) Append(*piece);
    return;
  }
}

void SoundReader::Append(const SoundPiece& piece) {
  const int channels = Info().Channels;
  int64_t skipped = 0;
  if (piece.First >= 0) {
    int64_t gap = piece.First - DecodedEnd();  // damage leaves holes; what follows keeps its place
    if (std::abs(gap) <= _source->Tolerance()) gap = 0;
    if (gap > 0 && gap < 10 * Info().Frequency) _decoded.resize(_decoded.size() + size_t(gap * channels));
    if (gap < 0) skipped = std::min<int64_t>(-gap, piece.Count);
  }
  const size_t known = _decoded.size(), count = size_t(piece.Count - skipped);
  _decoded.resize(known + count * size_t(channels));
  for (int c = 0; c < channels; ++c) {
    const float* const samples = piece.Channels[c] + skipped;
    for (size_t i = 0; i < count; ++i)
      _decoded[known + i * size_t(channels) + size_t(c)] = std::abs(samples[i]) <= Loudest ? samples[i] : 0;
  }
}
