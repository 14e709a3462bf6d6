#include "video/film_reader.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "data/ffmpeg.h"
#include "object/error.h"

namespace {
constexpr double ShortestPicture = 1 / 240.0, LongestPicture = 1;  // seconds

void CheckSize(int width, int height) {
  if (width < 1 || height < 1 || std::max(width, height) > MediaDecoder::LargestSide)
    throw FormatError("Pictures of " + std::to_string(width) + " x " + std::to_string(height) + " cannot be shown");
}

// Ogg tells no rate, but counts its time in pictures.
std::optional<double> PictureLengthOf(const AVStream& stream) {
  for (const AVRational length : {av_inv_q(stream.avg_frame_rate), stream.time_base})
    if (av_q2d(length) >= ShortestPicture && av_q2d(length) <= LongestPicture) return av_q2d(length);
  return std::nullopt;
}
}  // namespace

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
  CheckSize(_info.Width, _info.Height);
  if (!_decoder.OpenTrack(found)) throw FormatError("Its pictures cannot be decoded");
  _info.Length = _decoder.Length();
  _info.PictureLength = PictureLengthOf(stream).value_or(_info.PictureLength);
  _chosen = av_frame_alloc();
}

FilmReader::~FilmReader() {
  av_frame_free(&_chosen);
  sws_freeContext(_scaler);
}

void FilmReader::DecodeNext() {
  _nextTime.reset();
  if (!_decoder.NextFrame()) return;
  const int64_t stamp = _decoder.Frame().best_effort_timestamp;
  const double time = std::max(0.0, double(stamp) * av_q2d(_decoder.Track().time_base));
  // Nobody shall wait for a picture that damage has put far behind the end.
  const bool isAstray = stamp == AV_NOPTS_VALUE || time > std::max(_info.Length, _lastTime + LongestPicture);
  _nextTime = _lastTime = isAstray ? _lastTime + _info.PictureLength : time;
}

std::optional<FilmPicture> FilmReader::Next(double time, Bytes memory) {
  if (!std::exchange(_hasBegun, true)) DecodeNext();
  if (!_nextTime) return std::nullopt;
  FilmPicture picture;
  for (;; ++picture.Passed) {
    av_frame_unref(_chosen);
    if (av_frame_ref(_chosen, &_decoder.Frame()) < 0) throw FormatError("Its pictures cannot be decoded");
    picture.Time = *_nextTime;
    DecodeNext();
    if (!_nextTime || *_nextTime > time + FilmTimeRounding) break;
  }
  picture.Pixels = Convert(*_chosen, std::move(memory));
  av_frame_unref(_chosen);
  return picture;
}

std::optional<FilmPicture> FilmReader::At(double time) {
  // A film that was cut short may have nothing where its header leads; then the way is from its start.
  for (const double aim : {time, 0.0}) {
    _decoder.Seek(int64_t(std::min(aim / av_q2d(_decoder.Track().time_base), 1e18)));
    _hasBegun = false;
    _lastTime = aim;
    if (std::optional<FilmPicture> seen = Next(time)) {
      seen->Passed = 0;
      return seen;
    }
  }
  return std::nullopt;
}

Picture FilmReader::Convert(const AVFrame& frame, Bytes pixels) {
  CheckSize(frame.width, frame.height);
  _scaler = sws_getCachedContext(_scaler, frame.width, frame.height, AVPixelFormat(frame.format), frame.width,
                                 frame.height, AV_PIX_FMT_RGBA, SWS_POINT, nullptr, nullptr, nullptr);
  if (!_scaler) throw FormatError("Its pictures have an unknown form");
  // Without this, colours of large films come out wrong.
  const int space =
      frame.colorspace == AVCOL_SPC_UNSPECIFIED && frame.height >= 720 ? AVCOL_SPC_BT709 : frame.colorspace;
  sws_setColorspaceDetails(_scaler, sws_getCoefficients(space), frame.color_range == AVCOL_RANGE_JPEG,
                           sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, 1 << 16, 1 << 16);

  // The scaler writes 16 pixels at a time, also beyond the end of a row.
  const size_t height = size_t(frame.height), row = size_t(frame.width) * 4, padded = (row + 63) / 64 * 64;
  pixels.resize(padded * height);
  uint8_t* const lastRow[4] = {pixels.data() + padded * (height - 1)};  // the lowest comes first
  const int backwards[4] = {-int(padded)};
  sws_scale(_scaler, frame.data, frame.linesize, 0, frame.height, lastRow, backwards);
  for (size_t y = 1; y < height && padded != row; ++y) std::memmove(&pixels[y * row], &pixels[y * padded], row);
  pixels.resize(row * height);
  return {frame.width, frame.height, 4, std::move(pixels)};
}
