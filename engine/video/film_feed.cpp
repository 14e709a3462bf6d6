#include "video/film_feed.h"

#include "loop/tasks.h"

FilmFeed::FilmFeed(std::function<std::shared_ptr<const MediaFile>()> open, double time)
    : _open(std::move(open)), _seek(time) {
  Begin();
}

void FilmFeed::Begin() {
  const std::optional<double> seek = std::exchange(_seek, std::nullopt);
  _isSeeking = seek.has_value();
  if (seek) {
    _pictures.clear();
    _end.reset();
  }
  _decoding = RunInBackground([reader = _reader, open = _open, seek, count = Ahead - _pictures.size()] {
    Decoded decoded{reader ? reader : std::make_shared<FilmReader>(open()), {}, false};
    while (decoded.Pictures.size() < count) {
      auto picture = seek && decoded.Pictures.empty() ? decoded.Reader->At(*seek) : decoded.Reader->Next();
      if (!picture) {
        decoded.IsAtEnd = true;
        break;
      }
      decoded.Pictures.push_back(std::move(*picture));
    }
    return decoded;
  });
}

void FilmFeed::Receive() {
  const Request<Decoded> decoding = std::exchange(_decoding, {});
  if (decoding.State() == RequestState::Failed) std::rethrow_exception(decoding.Error());
  const Decoded& decoded = decoding.Result();
  _reader = decoded.Reader;
  _isSeeking = false;
  if (_seek) return;  // another moment is wanted by now
  _pictures.insert(_pictures.end(), decoded.Pictures.begin(), decoded.Pictures.end());
  if (!decoded.Pictures.empty()) _lastTime = decoded.Pictures.back().Time;
  if (decoded.IsAtEnd) _end = _lastTime + Info().PictureLength;
}

void FilmFeed::Seek(double time) { _seek = time; }

void FilmFeed::Update(double time, bool isStepped) {
  while (true) {
    if (_decoding.IsValid()) {
      if (isStepped) _decoding.Wait();
      if (!_decoding.IsDone()) return;
      Receive();
    }
    const bool hasDue = !_pictures.empty() && _pictures.back().Time > time;
    if (!_seek && (_end || _pictures.size() >= Ahead)) {
      if (_end || hasDue || !isStepped) return;
      _pictures.pop_front();  // late in any case
    }
    Begin();
    if (!isStepped || hasDue) return;
  }
}

std::optional<FilmPicture> FilmFeed::Take(double time, int& passed) {
  constexpr double Rounding = 0.0005;
  passed = -1;
  std::optional<FilmPicture> due;
  while (!_pictures.empty() && _pictures.front().Time <= time + Rounding) {
    due = TakeNext();
    ++passed;
  }
  return due;
}

std::optional<FilmPicture> FilmFeed::TakeNext() {
  if (_pictures.empty()) return {};
  FilmPicture picture = std::move(_pictures.front());
  _pictures.pop_front();
  return picture;
}
