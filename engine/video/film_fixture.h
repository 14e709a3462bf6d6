#pragma once
// Films for tests, made by the system's own encoders: each picture is one shade of grey that tells its number, and each
// track a tone of its own.
#include <array>
#include <cmath>
#include <optional>
#include <vector>

#include "data/ffmpeg.h"
#include "object/bytes.h"
#include "video/film_encoding.h"

struct FilmOptions {
  int Width = 64, Height = 48;
  int SilentPictures = 0;                         // until the tones begin
  std::optional<std::array<uint8_t, 3>> Paint{};  // Y, U, V of BT.709, in place of the grey in the upper half
  bool IsBusy = false;                            // VP9, as films are authored, of patterns that move
  int StatedWidth = 0;                            // in its header, if that shall lie
  bool StatesLength = true;
  int Leap = 0;  // pictures by which the time of the second half lies ahead
};

struct FilmFixture {
  static constexpr int Rate = 30;
  static uint8_t LumaOf(int64_t picture) { return uint8_t(40 + picture % 80 * 2); }
  // From the grey that is seen: luma is spread from 16...235 to the full range.
  static int PictureOf(uint8_t grey) { return int(std::lround((double(grey) * 219 / 255 + 16 - 40) / 2)); }

  static Bytes Encode(int pictures, const std::vector<const char*>& languages = {}, const FilmOptions& options = {}) {
    AVFormatContext* format = nullptr;
    avformat_alloc_output_context2(&format, nullptr, "webm", nullptr);
    const char* const encoder = options.IsBusy || options.Paint ? "libvpx-vp9" : "libvpx";
    std::vector<AVCodecContext*> codecs = {FilmEncoding::AddTrack(format, encoder, [&](AVCodecContext& codec) {
      codec.width = options.Width;
      codec.height = options.Height;
      codec.pix_fmt = AV_PIX_FMT_YUV420P;
      codec.time_base = {1, Rate};
      codec.framerate = {Rate, 1};
      codec.gop_size = Rate;
      codec.bit_rate = options.IsBusy ? 2000000 : 400000;
      if (options.Paint) codec.colorspace = AVCOL_SPC_BT709;
      if (options.IsBusy) av_set_options_string(codec.priv_data, "deadline=realtime:cpu-used=8", "=", ":");
    })};
    if (options.StatedWidth) format->streams[0]->codecpar->width = options.StatedWidth;
    if (!options.StatesLength) av_opt_set(format->priv_data, "live", "1", 0);
    for (const char* language : languages) {
      codecs.push_back(FilmEncoding::AddTrack(format, "libvorbis",
                                              [](AVCodecContext& codec) { FilmEncoding::SetUpSound(codec, 1); }));
      av_dict_set(&format->streams[format->nb_streams - 1]->metadata, "language", language, 0);
    }
    avio_open_dyn_buf(&format->pb);
    if (avformat_write_header(format, nullptr) < 0) throw NotSupportedError("No WebM writer");

    AVFrame* frame = av_frame_alloc();
    std::vector<int64_t> samples(codecs.size());
    for (int picture = 0; picture < pictures; ++picture) {
      av_frame_unref(frame);
      frame->width = options.Width;
      frame->height = options.Height;
      frame->format = AV_PIX_FMT_YUV420P;
      frame->pts = picture + (2 * picture >= pictures ? options.Leap : 0);
      av_frame_get_buffer(frame, 0);
      Draw(*frame, picture, options);
      FilmEncoding::Write(format, 0, codecs[0], frame);
      for (size_t track = 1; track < codecs.size(); ++track)
        while (samples[track] < int64_t(picture + 1) * 48000 / Rate) {
          av_frame_unref(frame);
          frame->nb_samples = codecs[track]->frame_size;
          frame->format = AV_SAMPLE_FMT_FLTP;
          frame->pts = samples[track];
          av_channel_layout_copy(&frame->ch_layout, &codecs[track]->ch_layout);
          av_frame_get_buffer(frame, 0);
          for (int i = 0; i < frame->nb_samples; ++i)
            reinterpret_cast<float*>(frame->data[0])[i] =
                picture < options.SilentPictures
                    ? 0
                    : 0.3f * float(std::sin(double(samples[track] + i) * double(track) * 0.05));
          samples[track] += frame->nb_samples;
          FilmEncoding::Write(format, int(track), codecs[track], frame);
        }
    }
    for (size_t i = 0; i < codecs.size(); ++i) FilmEncoding::Write(format, int(i), codecs[i], nullptr);
    av_write_trailer(format);
    uint8_t* buffer = nullptr;
    const int size = avio_close_dyn_buf(format->pb, &buffer);
    Bytes film(buffer, buffer + size);
    av_free(buffer);
    av_frame_free(&frame);
    for (AVCodecContext* codec : codecs) avcodec_free_context(&codec);
    avformat_free_context(format);
    return film;
  }

 private:
  static void Draw(AVFrame& frame, int picture, const FilmOptions& options) {
    for (int plane = 0; plane < 3; ++plane) {
      const int rows = plane ? (frame.height + 1) / 2 : frame.height;
      for (int y = 0; y < rows; ++y) {
        uint8_t* const row = frame.data[plane] + ptrdiff_t(y) * frame.linesize[plane];
        const uint8_t grey = plane ? 128 : LumaOf(picture);
        std::fill_n(row, frame.linesize[plane], options.Paint && 2 * y < rows ? (*options.Paint)[plane] : grey);
        for (int x = 0; options.IsBusy && x < frame.linesize[plane]; ++x)
          row[x] = uint8_t(96 + ((x + 3 * picture) * (y + picture) / 256 + (x / 40 ^ (y - picture) / 40) * 8) % 64);
      }
    }
  }
};
