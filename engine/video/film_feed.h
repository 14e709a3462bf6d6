#pragma once
// FilmFeed: pictures of a film, decoded in the background a little ahead of the time at which they are due. Main
// thread.
#include <deque>

#include "loop/request.h"
#include "video/film_reader.h"

class FilmFeed {
 public:
  // Opens the file in the background and finds the picture of that moment.
  FilmFeed(std::function<std::shared_ptr<const MediaFile>()> open, double time);

  bool IsOpen() const { return _reader != nullptr; }
  const FilmInfo& Info() const { return _reader->Info(); }
  std::shared_ptr<const MediaFile> File() const { return _reader->File(); }

  // Takes in what was decoded, and has more decoded. Throws what made it fail. In stepped runs it waits for the picture
  // of that time.
  void Update(double time, bool isStepped);
  // The one to be shown from now on, and how many were passed over; none if there is no newer one.
  std::optional<FilmPicture> Take(double time, int& passed);
  std::optional<FilmPicture> TakeNext();

  void Seek(double time);
  bool IsSeeking() const { return _seek.has_value() || _isSeeking; }
  // Once its last picture was decoded: when that has been shown. A film that was cut short ends early.
  std::optional<double> End() const { return _end; }

 private:
  static constexpr size_t Ahead = 4;
  struct Decoded {
    std::shared_ptr<FilmReader> Reader;
    std::vector<FilmPicture> Pictures;
    bool IsAtEnd = false;
  };
  void Begin();
  void Receive();

  std::function<std::shared_ptr<const MediaFile>()> _open;
  std::shared_ptr<FilmReader> _reader;  // a worker's while one decodes
  Request<Decoded> _decoding;
  std::deque<FilmPicture> _pictures;
  std::optional<double> _seek, _end;
  double _lastTime = 0;  // of what was decoded last
  bool _isSeeking = false;
};
