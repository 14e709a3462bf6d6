#pragma once
// FilmFeed: pictures of a film, decoded in the background a little ahead of the time at which they are due. Main
// thread.
#include <deque>
#include <functional>

#include "loop/request.h"
#include "video/film_reader.h"

class FilmFeed {
 public:
  // Opens the file in the background and finds the picture of that moment.
  FilmFeed(std::function<std::shared_ptr<const MediaFile>()> open, double time);
  ~FilmFeed();
  FilmFeed(const FilmFeed&) = delete;

  static size_t BytesHeld(bool withSpare);  // by the pictures of all films, but for those that a worker has

  bool IsOpen() const { return _reader != nullptr; }
  const FilmInfo& Info() const { return _reader->Info(); }
  std::shared_ptr<const MediaFile> File() const { return _reader->File(); }

  // Takes in what was decoded, and throws what made that fail. In stepped runs it waits for the picture of that time.
  void Update(double time);
  // The same; `show` gets the picture to be seen from that time on, if that is a new one.
  void Take(double time, const std::function<void(FilmPicture&)>& show);

  void Seek(double time);
  bool IsSeeking() const { return _seek.has_value() || _isSeeking; }  // ends with the picture of that moment
  // Once its last picture was decoded: when that has been shown. A film that was cut short ends early.
  std::optional<double> End() const { return _end; }

 private:
  static constexpr size_t Ahead = 4;
  struct Decoded {
    std::shared_ptr<FilmReader> Reader;
    std::vector<FilmPicture> Pictures;
  };
  void DecodeMore(double time);
  void Receive();
  void DropFirst();

  std::function<std::shared_ptr<const MediaFile>()> _open;
  std::shared_ptr<FilmReader> _reader;  // a worker's while one decodes
  Request<std::shared_ptr<Decoded>> _decoding;
  std::deque<FilmPicture> _pictures;
  std::vector<Bytes> _spare;  // of pictures that were shown
  std::optional<double> _seek, _end;
  double _lastTime = 0;     // of what was decoded last
  bool _isSeeking = false;  // the worker is
  bool _isSought = false;   // the first of the pictures is that of a seek: due whatever its time
};
