#include "video/film_writer.h"

#include <algorithm>

#include "data/ffmpeg.h"
#include "video/film_encoding.h"

FilmWriter::FilmWriter(const std::string& path, Int2 size, int quality) : FilmWriter() {
  avformat_alloc_output_context2(&_format, nullptr, "webm", nullptr);
  _pictures = FilmEncoding::AddTrack(_format, "libvpx-vp9", [&](AVCodecContext& codec) {
    codec.width = size.x;
    codec.height = size.y;
    codec.pix_fmt = AV_PIX_FMT_YUV420P;
    codec.time_base = {1, Rate};
    codec.framerate = {Rate, 1};
    codec.gop_size = Rate;
    codec.colorspace = AVCOL_SPC_BT709;
    codec.color_range = AVCOL_RANGE_MPEG;
    codec.bit_rate = 0;  // as many as the quality takes
    const std::string options =
        "deadline=good:cpu-used=3:row-mt=1:tile-columns=2:lag-in-frames=25:auto-alt-ref=1:crf=" +
        std::to_string(quality);
    av_set_options_string(codec.priv_data, options.c_str(), "=", ":");
    codec.thread_count = 4;
  });
  _sound = FilmEncoding::AddTrack(_format, "libvorbis", [](AVCodecContext& codec) {
    FilmEncoding::SetUpSound(codec, 2);
    codec.bit_rate = 112000;
  });
  _format->max_interleave_delta = 0;  // the sound comes last, and its packets belong between the pictures
  if (avio_open(&_format->pb, path.c_str(), AVIO_FLAG_WRITE) < 0) throw IoError("Cannot write " + path);
  if (avformat_write_header(_format, nullptr) < 0) throw IoError("Cannot write a film to " + path);
  _frame = av_frame_alloc();
}

FilmWriter::~FilmWriter() {
  av_frame_free(&_frame);
  sws_freeContext(_scaler);
  avcodec_free_context(&_pictures);
  avcodec_free_context(&_sound);
  if (_format) avio_closep(&_format->pb);
  avformat_free_context(_format);
}

void FilmWriter::AddPicture(const Picture& picture) {
  av_frame_unref(_frame);
  _frame->width = _pictures->width;
  _frame->height = _pictures->height;
  _frame->format = _pictures->pix_fmt;
  _frame->colorspace = _pictures->colorspace;
  _frame->color_range = _pictures->color_range;
  _frame->pts = _count++;
  av_frame_get_buffer(_frame, 0);

  _scaler = sws_getCachedContext(_scaler, picture.Width, picture.Height, AV_PIX_FMT_RGBA, _frame->width, _frame->height,
                                 AV_PIX_FMT_YUV420P, SWS_AREA | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INP, nullptr, nullptr,
                                 nullptr);
  sws_setColorspaceDetails(_scaler, sws_getCoefficients(SWS_CS_DEFAULT), 1, sws_getCoefficients(SWS_CS_ITU709), 0, 0,
                           1 << 16, 1 << 16);
  const int row = picture.Width * 4;
  const uint8_t* const top[4] = {picture.Pixels.data() + size_t(row) * size_t(picture.Height - 1)};
  const int upwards[4] = {-row};
  sws_scale(_scaler, top, upwards, 0, picture.Height, _frame->data, _frame->linesize);
  FilmEncoding::Write(_format, 0, _pictures, _frame);
}

void FilmWriter::SetSound(std::span<const float> stereo) {
  const int64_t count = int64_t(stereo.size() / 2);
  for (int64_t first = 0; first < count; first += _sound->frame_size) {
    av_frame_unref(_frame);
    _frame->nb_samples = int(std::min<int64_t>(_sound->frame_size, count - first));
    _frame->format = _sound->sample_fmt;
    _frame->pts = first;
    av_channel_layout_copy(&_frame->ch_layout, &_sound->ch_layout);
    av_frame_get_buffer(_frame, 0);
    for (int i = 0; i < _frame->nb_samples; ++i)
      for (int ear = 0; ear < 2; ++ear)
        reinterpret_cast<float*>(_frame->data[ear])[i] = stereo[size_t(2 * (first + i) + ear)];
    FilmEncoding::Write(_format, 1, _sound, _frame);
  }
}

void FilmWriter::Finish() {
  FilmEncoding::Write(_format, 0, _pictures, nullptr);
  FilmEncoding::Write(_format, 1, _sound, nullptr);
  av_write_trailer(_format);
}
