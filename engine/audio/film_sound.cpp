#include <algorithm>
#include <cmath>

#include "audio/media_decoder.h"
#include "audio/sound_source.h"
#include "data/ffmpeg.h"
#include "object/error.h"

namespace {
constexpr double LongestFilm = 24 * 3600;  // seconds; also of one that does not say, and ends with its pictures

class FilmSound final : public SoundSource {
 public:
  FilmSound(std::shared_ptr<const MediaFile> file, int track) : _decoder(std::move(file), MediaDecoder::FilmFormats) {
    const AVFormatContext& format = _decoder.Format();
    int found = -1;
    for (int i = 0, left = track; i < int(format.nb_streams) && found < 0; ++i)
      if (format.streams[i]->codecpar->codec_type == AVMEDIA_TYPE_AUDIO && left-- == 0) found = i;
    if (found < 0 || !_decoder.OpenTrack(found)) throw FormatError("No sound in it");
    const AVCodecParameters& coded = *_decoder.Track().codecpar;
    const double length = _decoder.Length();
    _info = {std::llround((length > 0 ? std::min(length, LongestFilm) : LongestFilm) * coded.sample_rate),
             coded.sample_rate, coded.ch_layout.nb_channels};
    _tolerance = _info.Frequency / 200;
    if (!_info.IsSound()) throw FormatError("Not a sound of one or two channels");
  }

  void Seek(int64_t sample) override {
    const AVRational unit = _decoder.Track().time_base;
    _decoder.Seek(av_rescale(sample, unit.den, int64_t(unit.num) * _info.Frequency));
  }

  std::optional<SoundPiece> Next() override {
    while (_decoder.NextFrame()) {
      const AVFrame& frame = _decoder.Frame();
      if (frame.format != AV_SAMPLE_FMT_FLTP || frame.ch_layout.nb_channels != _info.Channels) continue;
      const AVRational unit = _decoder.Track().time_base;
      const int64_t time = frame.best_effort_timestamp;
      const int64_t first =
          time == AV_NOPTS_VALUE ? -1 : av_rescale(time, int64_t(unit.num) * _info.Frequency, unit.den);
      return SoundPiece{first, frame.nb_samples, reinterpret_cast<const float* const*>(frame.extended_data)};
    }
    return {};
  }

 private:
  MediaDecoder _decoder;
};
}  // namespace

std::unique_ptr<SoundSource> SoundSource::OfFilm(std::shared_ptr<const MediaFile> file, int track) {
  return std::make_unique<FilmSound>(std::move(file), track);
}
