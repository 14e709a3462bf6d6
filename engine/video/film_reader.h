#pragma once
// FilmReader: the pictures of a film, one after the other, from any moment on. One thread at a time.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "audio/media_decoder.h"
#include "data/picture.h"

struct SwsContext;

struct FilmTrack {       // of its sound
  std::string Language;  // "eng"; empty if it does not say
  int Channels = 0, Frequency = 0;
};

struct FilmInfo {
  int Width = 0, Height = 0;
  double Length = 0;  // seconds, as its header says
  double PictureLength = 1 / 30.0;
  std::vector<FilmTrack> Tracks;
};

struct FilmPicture {
  Picture Pixels;
  double Time = 0;  // when it begins
};

class FilmReader {
 public:
  static constexpr int LargestSide = 4096;

  explicit FilmReader(std::shared_ptr<const MediaFile> file);  // throws a FormatError; reads the headers only
  ~FilmReader();

  const FilmInfo& Info() const { return _info; }
  std::shared_ptr<const MediaFile> File() const { return _decoder.File(); }
  std::optional<FilmPicture> Next();           // none at the end
  std::optional<FilmPicture> At(double time);  // the one that is seen then; the last one beyond the end

 private:
  double TimeOfFrame() const;
  FilmPicture Convert();

  MediaDecoder _decoder;
  FilmInfo _info;
  double _start = 0, _lastTime = 0;
  SwsContext* _scaler = nullptr;
  std::optional<FilmPicture> _ahead;  // decoded, and not yet given
};
