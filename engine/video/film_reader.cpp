#include "video/film_reader.h"

#include <algorithm>
#include <utility>

#include "object/error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

FilmReader::FilmReader(std::shared_ptr<const MediaFile> file) : _decoder(std::move(file), MediaDecoder::FilmFormats) {
  const AVFormatContext& format = _decoder.Format();
  int found = -1;
  for (int i = 0; i < int(format.nb_streams); ++i) {
    const AVStream& stream = *format.streams[i];
    const AVCodecParameters& coded = *stream.codecpar;
    if (coded.codec_type == AVMEDIA_TYPE_VIDEO && found < 0) found = i;
    if (coded.codec_type != AVMEDIA_TYPE_AUDIO) continue;
    const AVDictionaryEntry* language = av_dict_get(stream.metadata, "language", nullptr, 0);
    _info.Tracks.push_back({language ? language->value : "", coded.ch_layout.nb_channels, coded.sample_rate});
  }
  if (found < 0) throw FormatError("There is no picture in it");
  const AVStream& stream = *format.streams[found];
  _info.Width = stream.codecpar->width;
  _info.Height = stream.codecpar->height;
  if (_info.Width < 1 || _info.Height < 1 || std::max(_info.Width, _info.Height) > LargestSide)
    throw FormatError("Pictures of " + std::to_string(_info.Width) + " x " + std::to_string(_info.Height) +
                      " cannot be shown");
  if (!_decoder.OpenTrack(found)) throw FormatError("Its pictures cannot be decoded");
  if (format.duration > 0) _info.Length = double(format.duration) / AV_TIME_BASE;
  if (stream.avg_frame_rate.num > 0) _info.PictureLength = 1 / av_q2d(stream.avg_frame_rate);
  if (format.start_time != AV_NOPTS_VALUE) _start = double(format.start_time) / AV_TIME_BASE;
}

FilmReader::~FilmReader() { sws_freeContext(_scaler); }

double FilmReader::TimeOfFrame() const {
  const int64_t time = _decoder.Frame().best_effort_timestamp;
  if (time == AV_NOPTS_VALUE) return _lastTime + _info.PictureLength;
  return std::max(0.0, double(time) * av_q2d(_decoder.Track().time_base) - _start);
}

FilmPicture FilmReader::Convert() {
  const AVFrame& frame = _decoder.Frame();
  if (frame.width > LargestSide || frame.height > LargestSide) throw FormatError("Its pictures grow too large");
  _scaler = sws_getCachedContext(_scaler, frame.width, frame.height, AVPixelFormat(frame.format), frame.width,
                                 frame.height, AV_PIX_FMT_RGBA, SWS_POINT, nullptr, nullptr, nullptr);
  if (!_scaler) throw FormatError("Its pictures have an unknown form");
  // Without this, colours of large films come out wrong.
  const int space =
      frame.colorspace == AVCOL_SPC_UNSPECIFIED && frame.height >= 720 ? AVCOL_SPC_BT709 : frame.colorspace;
  sws_setColorspaceDetails(_scaler, sws_getCoefficients(space), frame.color_range == AVCOL_RANGE_JPEG,
                           sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, 1 << 16, 1 << 16);

  FilmPicture picture;
  picture.Time = _lastTime = TimeOfFrame();
  const int row = frame.width * 4;
  picture.Pixels = {frame.width, frame.height, 4, Bytes(size_t(row) * size_t(frame.height))};
  uint8_t* lastRow[] = {picture.Pixels.Pixels.data() +
                        size_t(row) * size_t(frame.height - 1)};  // the lowest comes first
  const int backwards[] = {-row};
  sws_scale(_scaler, frame.data, frame.linesize, 0, frame.height, lastRow, backwards);
  return picture;
}

std::optional<FilmPicture> FilmReader::Next() {
  if (_ahead) return std::exchange(_ahead, std::nullopt);
  if (!_decoder.NextFrame()) return std::nullopt;
  return Convert();
}

std::optional<FilmPicture> FilmReader::At(double time) {
  _ahead.reset();
  const AVRational unit = _decoder.Track().time_base;
  _decoder.Seek(int64_t((std::max(time, 0.0) + _start) / av_q2d(unit)));
  std::optional<FilmPicture> seen;
  while (_decoder.NextFrame()) {
    const double start = TimeOfFrame();
    constexpr double Rounding = 0.0005;  // times are kept in milliseconds
    if (start > time + Rounding && seen) {
      _ahead = Convert();
      break;
    }
    _lastTime = start;
    if (start + 2 * _info.PictureLength < time) continue;  // on the way; only the last ones are worth converting
    seen = Convert();
  }
  return seen;
}
