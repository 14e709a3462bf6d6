#include "audio/sound_reader.h"

#include <algorithm>
#include <cstring>
#include <mutex>

#include "object/error.h"
#include "object/log.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {
constexpr int64_t SeekMargin = 4096;  // a seek may land late by a packet or two

void UseEngineLog() {
  static std::once_flag s_once;
  std::call_once(s_once, [] {
    av_log_set_callback([](void* about, int level, const char* format, va_list arguments) {
      if (level > AV_LOG_ERROR) return;
      char line[512];
      int isLineStart = 1;
      av_log_format_line2(about, level, format, arguments, line, sizeof line, &isLineStart);
      std::string text = line;
      while (!text.empty() && text.back() == '\n') text.pop_back();
      Log::Warning("Decoding: " + text);
    });
  });
}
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

struct SoundReader::Decoder {
  explicit Decoder(std::shared_ptr<const Bytes> file) : File(std::move(file)) {
    constexpr int BufferSize = 8192;
    Input = avio_alloc_context(static_cast<uint8_t*>(av_malloc(BufferSize)), BufferSize, 0, this, &ReadBytes, nullptr,
                               &SeekBytes);
    Format = avformat_alloc_context();
    Format->pb = Input;
  }
  ~Decoder() {
    av_packet_free(&Packet);
    av_frame_free(&Frame);
    avcodec_free_context(&Codec);
    avformat_close_input(&Format);
    av_freep(&Input->buffer);
    avio_context_free(&Input);
  }

  static int ReadBytes(void* self, uint8_t* to, int size) {
    auto& decoder = *static_cast<Decoder*>(self);
    const size_t count = std::min(size_t(size), decoder.File->size() - decoder.Place);
    if (count == 0) return AVERROR_EOF;
    std::memcpy(to, decoder.File->data() + decoder.Place, count);
    decoder.Place += count;
    return int(count);
  }
  static int64_t SeekBytes(void* self, int64_t offset, int from) {
    auto& decoder = *static_cast<Decoder*>(self);
    const int64_t size = int64_t(decoder.File->size());
    if (from & AVSEEK_SIZE) return size;
    from &= ~AVSEEK_FORCE;
    if (from == SEEK_CUR) offset += int64_t(decoder.Place);
    if (from == SEEK_END) offset += size;
    if (offset < 0 || offset > size) return AVERROR(EINVAL);
    decoder.Place = size_t(offset);
    return offset;
  }

  // False at the end. What is damaged is passed over.
  bool NextFrame() {
    for (;;) {
      const int received = avcodec_receive_frame(Codec, Frame);
      if (received == 0) return true;
      if (received == AVERROR_EOF) return false;
      const int read = av_read_frame(Format, Packet);
      if (read < 0) {
        if (IsDrained) return false;
        IsDrained = true;
        avcodec_send_packet(Codec, nullptr);
        continue;
      }
      if (Packet->stream_index == Stream) avcodec_send_packet(Codec, Packet);
      av_packet_unref(Packet);
    }
  }

  std::shared_ptr<const Bytes> File;
  size_t Place = 0;
  AVIOContext* Input = nullptr;
  AVFormatContext* Format = nullptr;
  AVCodecContext* Codec = nullptr;
  AVPacket* Packet = av_packet_alloc();
  AVFrame* Frame = av_frame_alloc();
  int Stream = -1;
  bool IsDrained = false;
};

SoundReader::SoundReader(std::shared_ptr<const Bytes> file) {
  UseEngineLog();
  _decoder = std::make_unique<Decoder>(std::move(file));
  AVDictionary* options = nullptr;
  av_dict_set(&options, "format_whitelist", "ogg", 0);
  av_dict_set(&options, "codec_whitelist", "vorbis", 0);
  const int opened = avformat_open_input(&_decoder->Format, nullptr, nullptr, &options);
  av_dict_free(&options);
  if (opened < 0) throw FormatError("No Ogg file");

  AVFormatContext& format = *_decoder->Format;
  for (unsigned i = 0; i < format.nb_streams && _decoder->Stream < 0; ++i)
    if (format.streams[i]->codecpar->codec_id == AV_CODEC_ID_VORBIS) _decoder->Stream = int(i);
  if (_decoder->Stream < 0) throw FormatError("No Vorbis sound in it");

  const AVStream& stream = *format.streams[_decoder->Stream];
  const AVCodecParameters& coded = *stream.codecpar;
  _info = {stream.duration, coded.sample_rate, coded.ch_layout.nb_channels};
  const bool isSound = _info.Samples > 0 && _info.Frequency >= 8000 && _info.Frequency <= 192000 &&
                       _info.Channels >= 1 && _info.Channels <= 2 && stream.time_base.num == 1 &&
                       stream.time_base.den == _info.Frequency;
  if (!isSound) throw FormatError("Not a clip of one or two channels");
  _lastPage = LastPageStart(AsText(*_decoder->File));

  const AVCodec* codec = avcodec_find_decoder(coded.codec_id);
  _decoder->Codec = avcodec_alloc_context3(codec);
  if (avcodec_parameters_to_context(_decoder->Codec, &coded) < 0 || avcodec_open2(_decoder->Codec, codec, nullptr) < 0)
    throw FormatError("Damaged Vorbis headers");
}

SoundReader::~SoundReader() = default;

void SoundReader::Read(int64_t first, std::span<float> samples) {
  const int channels = _info.Channels;
  std::fill(samples.begin(), samples.end(), 0.0f);
  const int64_t end = std::min(first + int64_t(samples.size()) / channels, _info.Samples);
  if (first >= end) return;

  if (first < _first || first > DecodedEnd() + _info.Frequency) Seek(first);
  do {
    const int64_t passed = std::clamp<int64_t>(first - _first, 0, int64_t(_decoded.size()) / channels);
    _decoded.erase(_decoded.begin(), _decoded.begin() + passed * channels);
    _first += passed;
  } while (DecodedEnd() < end && DecodeMore());

  const int64_t from = std::max(first, _first), to = std::min(end, DecodedEnd());
  if (from < to)
    std::copy_n(_decoded.begin() + (from - _first) * channels, (to - from) * channels,
                samples.begin() + (from - first) * channels);
}

void SoundReader::Seek(int64_t sample) {
  const int64_t latest = std::min(sample, _lastPage);
  for (int64_t margin = SeekMargin;; margin *= 8) {
    const int64_t aim = std::max<int64_t>(0, latest - margin);
    av_seek_frame(_decoder->Format, _decoder->Stream, aim, AVSEEK_FLAG_BACKWARD);
    avcodec_flush_buffers(_decoder->Codec);
    _decoder->IsDrained = false;
    _decoded.clear();

    const bool isFound = _decoder->NextFrame();
    const int64_t place = isFound ? _decoder->Frame->best_effort_timestamp : AV_NOPTS_VALUE;
    const bool isPlaced = place != AV_NOPTS_VALUE && place <= sample;
    if (!isPlaced && aim > 0) continue;  // damaged there
    _first = isPlaced ? place : 0;
    if (isFound) Append();
    return;
  }
}

bool SoundReader::DecodeMore() {
  if (!_decoder->NextFrame()) return false;
  Append();
  return true;
}

void SoundReader::Append() {
  const AVFrame& frame = *_decoder->Frame;
  const int channels = _info.Channels;
  if (frame.format != AV_SAMPLE_FMT_FLTP || frame.ch_layout.nb_channels != channels) return;

  int64_t skipped = 0;
  if (const int64_t place = frame.best_effort_timestamp; place != AV_NOPTS_VALUE) {
    const int64_t gap = place - DecodedEnd();  // damage leaves holes; what follows keeps its place
    if (gap > 0 && gap < 10 * _info.Frequency) _decoded.resize(_decoded.size() + size_t(gap * channels));
    if (gap < 0) skipped = std::min<int64_t>(-gap, frame.nb_samples);
  }
  for (int64_t i = skipped; i < frame.nb_samples; ++i)
    for (int c = 0; c < channels; ++c) _decoded.push_back(reinterpret_cast<const float*>(frame.extended_data[c])[i]);
}
