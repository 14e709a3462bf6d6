#pragma once
// FilmReader: the pictures of a film, one after the other, from any moment on. One thread at a time.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "audio/media_decoder.h"
#include "data/picture.h"

struct SwsContext;

constexpr double FilmTimeRounding = 0.0005;  // films keep their times in milliseconds

struct FilmTrack {       // of its sound
  std::string Language;  // "eng"; empty if it does not say
  int Channels = 0, Frequency = 0;
};

struct FilmInfo {
  int Width = 0, Height = 0;
  double Length = 0;  // seconds, as its header says; 0 if it does not
  double PictureLength = 1 / 30.0;
  std::vector<FilmTrack> Tracks;
};

struct FilmPicture {
  Picture Pixels;
  double Time = 0;  // when it begins
  int Passed = 0;   // pictures before it that were too late
};

class FilmReader {
 public:
  explicit FilmReader(std::shared_ptr<const MediaFile> file);  // throws a FormatError; reads the headers only
  ~FilmReader();

  const FilmInfo& Info() const { return _info; }
  std::shared_ptr<const MediaFile> File() const { return _decoder.File(); }

  // The next one that is still worth showing at that time; the film's last one always is. None at the end.
  // `memory`: the pixels of an earlier one, which saves more time than decoding takes.
  std::optional<FilmPicture> Next(double time = 0, Bytes memory = {});
  std::optional<FilmPicture> At(double time);  // the one that is seen then; the last one beyond the end
  bool IsAtEnd() const { return _hasBegun && !_nextTime; }

 private:
  void DecodeNext();
  Picture Convert(const AVFrame& frame, Bytes pixels);

  MediaDecoder _decoder;  // one picture ahead: only that tells whether the one before is still seen
  FilmInfo _info;
  bool _hasBegun = false;
  std::optional<double> _nextTime;  // of the decoder's picture
  double _lastTime = 0;
  AVFrame* _chosen = nullptr;
  SwsContext* _scaler = nullptr;
};
