#pragma once
// Clips for tests, made by the system's own encoder.
#include <cmath>
#include <cstdlib>

#include "audio/audio_clip.h"
#include "data/ffmpeg.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "scene/scene_object.h"

struct AudioFixture {
  explicit AudioFixture(const SessionOptions& options = {}) : Run(options) {}

  // A tone that rises a little, so that no stretch of it looks like another.
  static float Tone(double seconds) { return float(0.4 * std::sin(seconds * (1500 + 90 * seconds))); }

  // Of plays at random. SOUND_MINUTES=10 asks for longer ones.
  static double SecondsToPlay(double usually) {
    const char* minutes = std::getenv("SOUND_MINUTES");
    return minutes ? 60 * std::atof(minutes) : usually;
  }

  static Bytes Encode(int64_t samples, int channels = 1, int frequency = 48000, float (*wave)(double) = &Tone) {
    AVFormatContext* format = nullptr;
    avformat_alloc_output_context2(&format, nullptr, "ogg", nullptr);
    const AVCodec* encoder = avcodec_find_encoder_by_name("libvorbis");
    AVCodecContext* codec = avcodec_alloc_context3(encoder);
    codec->sample_rate = frequency;
    codec->sample_fmt = AV_SAMPLE_FMT_FLTP;
    codec->time_base = {1, frequency};
    codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    av_channel_layout_default(&codec->ch_layout, channels);
    if (avcodec_open2(codec, encoder, nullptr) < 0) throw NotSupportedError("No Vorbis encoder");
    AVStream* stream = avformat_new_stream(format, nullptr);
    avcodec_parameters_from_context(stream->codecpar, codec);
    stream->time_base = codec->time_base;
    avio_open_dyn_buf(&format->pb);
    if (avformat_write_header(format, nullptr) < 0) throw NotSupportedError("No Ogg writer");

    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    const auto encode = [&](const AVFrame* part) {
      avcodec_send_frame(codec, part);
      while (avcodec_receive_packet(codec, packet) == 0) {
        av_packet_rescale_ts(packet, codec->time_base, stream->time_base);
        av_write_frame(format, packet);
        av_packet_unref(packet);
      }
    };
    for (int64_t at = 0; at < samples; at += frame->nb_samples) {
      av_frame_unref(frame);
      frame->nb_samples = int(std::min<int64_t>(codec->frame_size, samples - at));
      frame->format = codec->sample_fmt;
      frame->pts = at;
      av_channel_layout_copy(&frame->ch_layout, &codec->ch_layout);
      av_frame_get_buffer(frame, 0);
      for (int c = 0; c < channels; ++c)
        for (int i = 0; i < frame->nb_samples; ++i)
          reinterpret_cast<float*>(frame->extended_data[c])[i] = (c ? -1.0f : 1.0f) * wave(double(at + i) / frequency);
      encode(frame);
    }
    encode(nullptr);
    av_frame_free(&frame);
    av_packet_free(&packet);
    av_write_trailer(format);
    uint8_t* data = nullptr;
    const int size = avio_close_dyn_buf(format->pb, &data);
    Bytes file(data, data + size);
    av_free(data);
    avcodec_free_context(&codec);
    avformat_free_context(format);
    return file;
  }

  static Handle<AudioClip> MakeClip(std::string name, int64_t samples) {
    return AudioClip::Make(std::move(name), Encode(samples));
  }

  static std::vector<float> SamplesOf(const Bytes& file, int64_t first = 0, int64_t count = -1) {
    SoundReader reader(MediaFile::Of(file));
    const int64_t all = count < 0 ? reader.Info().Samples - first : count;
    std::vector<float> samples(size_t(all * reader.Info().Channels));
    reader.Read(first, samples);
    return samples;
  }

  Session Run;
};
