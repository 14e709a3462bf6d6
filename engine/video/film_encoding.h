#pragma once
// The steps that writing any film takes.
#include "data/ffmpeg.h"
#include "object/error.h"

namespace FilmEncoding {
template <class SetUp>
AVCodecContext* AddTrack(AVFormatContext* format, const char* encoder, SetUp setUp) {
  const AVCodec* const known = avcodec_find_encoder_by_name(encoder);
  AVCodecContext* codec = avcodec_alloc_context3(known);
  setUp(*codec);
  codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
  if (!known || avcodec_open2(codec, known, nullptr) < 0) {
    avcodec_free_context(&codec);
    throw NotSupportedError(std::string("No encoder ") + encoder);
  }
  AVStream* const stream = avformat_new_stream(format, nullptr);
  avcodec_parameters_from_context(stream->codecpar, codec);
  stream->time_base = codec->time_base;
  stream->avg_frame_rate = codec->framerate;
  return codec;
}

inline void SetUpSound(AVCodecContext& codec, int channels) {
  codec.sample_rate = 48000;
  codec.sample_fmt = AV_SAMPLE_FMT_FLTP;
  codec.time_base = {1, 48000};
  av_channel_layout_default(&codec.ch_layout, channels);
}

// Without a frame: all that the encoder still holds.
inline void Write(AVFormatContext* format, int track, AVCodecContext* codec, const AVFrame* frame) {
  AVPacket* packet = av_packet_alloc();
  avcodec_send_frame(codec, frame);
  while (avcodec_receive_packet(codec, packet) == 0) {
    packet->stream_index = track;
    av_packet_rescale_ts(packet, codec->time_base, format->streams[track]->time_base);
    av_interleaved_write_frame(format, packet);
  }
  av_packet_free(&packet);
}
}  // namespace FilmEncoding
