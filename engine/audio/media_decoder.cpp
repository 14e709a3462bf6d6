#include "audio/media_decoder.h"

#include <cstring>
#include <mutex>
#include <utility>

#include "data/ffmpeg.h"
#include "object/error.h"
#include "object/log.h"

namespace {
constexpr const char* Codecs = "vorbis,opus,aac,mp3,vp8,vp9,h264,theora";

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
}  // namespace

MediaDecoder::MediaDecoder(std::shared_ptr<const MediaFile> file, const char* formats) : _file(std::move(file)) {
  UseEngineLog();
  constexpr int BufferSize = 8192;
  _packet = av_packet_alloc();
  _frame = av_frame_alloc();
  _input = avio_alloc_context(static_cast<uint8_t*>(av_malloc(BufferSize)), BufferSize, 0, this, &ReadBytes, nullptr,
                              &SeekBytes);
  _format = avformat_alloc_context();
  _format->pb = _input;
  AVDictionary* options = nullptr;
  av_dict_set(&options, "format_whitelist", formats, 0);
  av_dict_set(&options, "protocol_whitelist", "file", 0);
  const int opened = avformat_open_input(&_format, nullptr, nullptr, &options);
  av_dict_free(&options);
  if (opened >= 0) return;
  Close();
  throw FormatError("Not a file that can be played");
}

MediaDecoder::~MediaDecoder() { Close(); }

void MediaDecoder::Close() {
  av_packet_free(&_packet);
  av_frame_free(&_frame);
  avcodec_free_context(&_codec);
  avformat_close_input(&_format);
  av_freep(&_input->buffer);
  avio_context_free(&_input);
}

int MediaDecoder::ReadBytes(void* self, uint8_t* to, int size) {
  auto& decoder = *static_cast<MediaDecoder*>(self);
  const ByteView data = decoder._file->Data();
  const size_t count = std::min(size_t(size), data.size() - decoder._place);
  if (count == 0) return AVERROR_EOF;
  std::memcpy(to, data.data() + decoder._place, count);
  decoder._place += count;
  return int(count);
}

int64_t MediaDecoder::SeekBytes(void* self, int64_t offset, int from) {
  auto& decoder = *static_cast<MediaDecoder*>(self);
  const int64_t size = int64_t(decoder._file->Data().size());
  if (from & AVSEEK_SIZE) return size;
  from &= ~AVSEEK_FORCE;
  if (from == SEEK_CUR) offset += int64_t(decoder._place);
  if (from == SEEK_END) offset += size;
  if (offset < 0 || offset > size) return AVERROR(EINVAL);
  decoder._place = size_t(offset);
  return offset;
}

bool MediaDecoder::OpenTrack(int index) {
  for (unsigned i = 0; i < _format->nb_streams; ++i)
    _format->streams[i]->discard = int(i) == index ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
  _track = index;
  const AVCodecParameters& coded = *Track().codecpar;
  const AVCodec* codec = avcodec_find_decoder(coded.codec_id);
  if (!codec || !av_match_name(avcodec_get_name(coded.codec_id), Codecs)) return false;
  avcodec_free_context(&_codec);
  _codec = avcodec_alloc_context3(codec);
  _codec->thread_count = 1;                                 // there are others who work
  _codec->max_pixels = int64_t(LargestSide) * LargestSide;  // whatever the file's header has promised
  return avcodec_parameters_to_context(_codec, &coded) >= 0 && avcodec_open2(_codec, codec, nullptr) >= 0;
}

const AVStream& MediaDecoder::Track() const { return *_format->streams[_track]; }

double MediaDecoder::Length() const {
  if (_format->duration > 0) return double(_format->duration) / AV_TIME_BASE;
  return Track().duration > 0 ? double(Track().duration) * av_q2d(Track().time_base) : 0;
}

bool MediaDecoder::NextFrame() {
  for (;;) {
    const int received = avcodec_receive_frame(_codec, _frame);
    if (received == 0) return true;
    if (received == AVERROR_EOF) return false;
    const int read = av_read_frame(_format, _packet);
    if (read < 0) {
      if (_isDrained) return false;
      _isDrained = true;
      avcodec_send_packet(_codec, nullptr);
      continue;
    }
    if (_packet->stream_index == _track) avcodec_send_packet(_codec, _packet);
    av_packet_unref(_packet);
  }
}

void MediaDecoder::Seek(int64_t time) {
  // The way to the start is known only after something was read.
  if (!std::exchange(_hasRead, true) && av_read_frame(_format, _packet) >= 0) av_packet_unref(_packet);
  av_seek_frame(_format, _track, time, AVSEEK_FLAG_BACKWARD);
  avcodec_flush_buffers(_codec);
  _isDrained = false;
}
