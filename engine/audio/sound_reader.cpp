#include "audio/sound_reader.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "object/error.h"
#include "object/log.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {
constexpr int64_t SeekMargin = 4096;  // a seek may land late by a packet or two
constexpr int64_t Overlap = 16;
constexpr float Loudest = 4;  // decoded sound may pass full scale a little; what goes beyond this is damage
constexpr double LongestFilm = 24 * 3600;  // seconds; also of one that does not say, and ends with its pictures

// The sample at which the last page of an Ogg file begins, as the page before it tells. Seeks that land on the last
// page itself go astray, because its own time tells where the sound ends and not where the page does.
int64_t LastPageStart(std::string_view file) {
  constexpr std::string_view Mark = "OggS";
  constexpr size_t TimePlace = 6;
  for (size_t page = file.rfind(Mark); page != 0 && page != file.npos;) {
    page = file.rfind(Mark, page - 1);
    int64_t time = 0;
    if (page == file.npos || page + TimePlace + sizeof time > file.size()) return 0;
    std::memcpy(&time, file.data() + page + TimePlace, sizeof time);
    if (time >= 0) return time;  // -1: no packet ends there
  }
  return 0;
}
}  // namespace

bool SoundInfo::IsSound() const {
  return Samples > 0 && Frequency >= 8000 && Frequency <= 192000 && Channels >= 1 && Channels <= 2;
}

SoundReader::SoundReader(std::shared_ptr<const MediaFile> file, int track)
    : _decoder(std::move(file), track < 0 ? "ogg" : MediaDecoder::FilmFormats) {
  const AVFormatContext& format = _decoder.Format();
  int found = -1;
  for (int i = 0, left = std::max(track, 0); i < int(format.nb_streams) && found < 0; ++i)
    if (format.streams[i]->codecpar->codec_type == AVMEDIA_TYPE_AUDIO && left-- == 0) found = i;
  if (found < 0 || !_decoder.OpenTrack(found)) throw FormatError("No sound in it");

  const AVStream& stream = _decoder.Track();
  const AVCodecParameters& coded = *stream.codecpar;
  _info = {stream.duration, coded.sample_rate, coded.ch_layout.nb_channels};
  const bool isClip = stream.time_base.num == 1 && stream.time_base.den == _info.Frequency;
  if (track >= 0) {
    const double length = _decoder.Length();
    _info.Samples = std::llround((length > 0 ? std::min(length, LongestFilm) : LongestFilm) * _info.Frequency);
    _tolerance = _info.Frequency / 200;
  }
  if (!_info.IsSound() || (!isClip && track < 0)) throw FormatError("Not a sound of one or two channels");
  _lastPage = track < 0 ? LastPageStart(AsText(_decoder.File()->Data())) : _info.Samples;
}

int64_t SoundReader::Place() const {
  const AVFrame& frame = _decoder.Frame();
  const int64_t time = frame.best_effort_timestamp;
  if (time == AV_NOPTS_VALUE) return -1;
  // Where short blocks cross into a new Ogg page, the first one is said to begin too late, and to be as much shorter.
  if (_tolerance == 0 && frame.pkt_duration > 0) return time + frame.pkt_duration - frame.nb_samples;
  const AVRational unit = _decoder.Track().time_base;
  return av_rescale(time, int64_t(unit.num) * _info.Frequency, unit.den);
}

void SoundReader::Read(int64_t first, std::span<float> samples) {
  const int channels = _info.Channels;
  std::fill(samples.begin(), samples.end(), 0.0f);
  const int64_t end = std::min(first + int64_t(samples.size()) / channels, _info.Samples);
  if (first >= end) return;

  if (first < _first || first > DecodedEnd() + _info.Frequency) Seek(first);
  do {
    const int64_t from = std::max(first, _first), to = std::min(end, DecodedEnd());
    if (from < to)
      std::copy_n(_decoded.begin() + (from - _first) * channels, (to - from) * channels,
                  samples.begin() + (from - first) * channels);
    // The next reading may begin a little before this one's end: sounds at another speed need their neighbours.
    const int64_t passed = std::clamp<int64_t>(to - Overlap - _first, 0, DecodedEnd() - _first);
    _decoded.erase(_decoded.begin(), _decoded.begin() + passed * channels);
    _first += passed;
  } while (DecodedEnd() < end && DecodeMore());
}

void SoundReader::Seek(int64_t sample) {
  const int64_t latest = std::min(sample, _lastPage);
  for (int64_t margin = SeekMargin;; margin *= 8) {
    const int64_t aim = std::max<int64_t>(0, latest - margin);
    const AVRational unit = _decoder.Track().time_base;
    _decoder.Seek(av_rescale(aim, unit.den, int64_t(unit.num) * _info.Frequency));
    _decoded.clear();

    const bool isFound = _decoder.NextFrame();
    const int64_t place = isFound ? Place() : -1;
    const bool isPlaced = place >= 0 && place <= sample;
    if (!isPlaced && aim > 0) continue;  // damaged there
    _first = isPlaced ? place : 0;
    if (isFound) Append();
    return;
  }
}

bool SoundReader::DecodeMore() {
  if (!_decoder.NextFrame()) return false;
  Append();
  return true;
}

void SoundReader::Append() {
  const AVFrame& frame = _decoder.Frame();
  const int channels = _info.Channels;
  if (frame.format != AV_SAMPLE_FMT_FLTP || frame.ch_layout.nb_channels != channels) return;

  int64_t skipped = 0;
  if (const int64_t place = Place(); place >= 0) {
    int64_t gap = place - DecodedEnd();  // damage leaves holes; what follows keeps its place
    if (std::abs(gap) <= _tolerance) gap = 0;
    if (gap > 0 && gap < 10 * _info.Frequency) _decoded.resize(_decoded.size() + size_t(gap * channels));
    if (gap < 0) skipped = std::min<int64_t>(-gap, frame.nb_samples);
  }
  const size_t known = _decoded.size(), count = size_t(frame.nb_samples - skipped);
  _decoded.resize(known + count * size_t(channels));
  for (int c = 0; c < channels; ++c) {
    const float* const samples = reinterpret_cast<const float*>(frame.extended_data[c]) + skipped;
    for (size_t i = 0; i < count; ++i)
      _decoded[known + i * size_t(channels) + size_t(c)] = std::abs(samples[i]) <= Loudest ? samples[i] : 0;
  }
}
