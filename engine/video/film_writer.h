#pragma once
// FilmWriter: pictures and sound as a film, the way films are authored: WebM, VP9 with Vorbis, a key picture each
// second.
//
//   FilmWriter film("intro.webm", {1600, 720});
//   film.AddPicture(Screen::Read());                     // 30 for each second; scaled if they have another size
//   film.SetSound(Audio::StopCapture());
//   film.Finish();
#include <span>
#include <string>

#include "data/picture.h"
#include "object/maths.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct SwsContext;

class FilmWriter {
 public:
  static constexpr int Rate = 30;

  // Quality: 0 is the best, 63 the worst. A minute of 1600 x 720 takes some 8 MB.
  FilmWriter(const std::string& path, Int2 size, int quality = 40);  // throws an IoError
  ~FilmWriter();
  FilmWriter(const FilmWriter&) = delete;

  void AddPicture(const Picture& picture);       // RGBA, as they are read from the screen
  void SetSound(std::span<const float> stereo);  // 48 kHz, interleaved; all of it at once
  void Finish();

 private:
  FilmWriter() = default;  // once this has run, the destructor frees what a constructor that throws has begun
  AVFormatContext* _format = nullptr;
  AVCodecContext *_pictures = nullptr, *_sound = nullptr;
  AVFrame* _frame = nullptr;
  SwsContext* _scaler = nullptr;
  int64_t _count = 0;
};
