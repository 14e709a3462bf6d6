#include "video/film_feed.h"

#include "loop/session.h"
#include "loop/tasks.h"
#include "object/error.h"

namespace {
bool IsDue(const FilmPicture& picture, double time) { return picture.Time <= time + FilmTimeRounding; }

std::vector<const FilmFeed*> s_feeds;
}  // namespace

FilmFeed::FilmFeed(std::function<std::shared_ptr<const MediaFile>()> open, double time) : _open(std::move(open)) {
  Seek(time);
  s_feeds.push_back(this);
}

FilmFeed::~FilmFeed() { std::erase(s_feeds, this); }

size_t FilmFeed::BytesHeld(bool withSpare) {
  size_t bytes = 0;
  for (const FilmFeed* feed : s_feeds) {
    for (const FilmPicture& picture : feed->_pictures) bytes += picture.Pixels.Pixels.capacity();
    for (const Bytes& spare : feed->_spare) bytes += withSpare ? spare.capacity() : 0;
  }
  return bytes;
}

void FilmFeed::Seek(double time) {
  _seek = time;
  _pictures.clear();
  _end.reset();
  DecodeMore(time);
}

void FilmFeed::DecodeMore(double time) {
  if (_decoding.IsValid() || _end || _pictures.size() >= Ahead) return;
  const std::optional<double> seek = std::exchange(_seek, std::nullopt);
  _isSeeking = seek.has_value();
  // One for each picture. Whoever seeks waits for the first alone.
  std::vector<Bytes> memory = std::exchange(_spare, {});
  memory.resize(seek ? 1 : Ahead - _pictures.size());
  _decoding = RunInBackground([reader = _reader, open = _open, seek, time, memory = std::move(memory)]() mutable {
    if (!reader) reader = std::make_shared<FilmReader>(open());
    auto decoded = std::make_shared<Decoded>(reader);
    for (Bytes& pixels : memory)
      if (std::optional<FilmPicture> picture = seek ? reader->At(*seek) : reader->Next(time, std::move(pixels)))
        decoded->Pictures.push_back(std::move(*picture));
    if (seek && decoded->Pictures.empty()) throw FormatError("It has no picture");
    return decoded;
  });
}

void FilmFeed::DropFirst() {
  _spare.push_back(std::move(_pictures.front().Pixels.Pixels));
  _pictures.pop_front();
}

void FilmFeed::Receive() {
  if (!_decoding.IsValid()) return;
  if (Session::IsStepped()) _decoding.Wait();
  if (!_decoding.IsDone()) return;
  const auto decoding = std::exchange(_decoding, {});
  if (decoding.State() == RequestState::Failed) std::rethrow_exception(decoding.Error());
  Decoded& decoded = *decoding.Result();
  _reader = decoded.Reader;
  const bool wasSeeking = std::exchange(_isSeeking, false);
  if (_seek) return;  // another moment is wanted by now
  _isSought |= wasSeeking;
  for (FilmPicture& picture : decoded.Pictures) {
    _lastTime = picture.Time;
    _pictures.push_back(std::move(picture));
  }
  if (_reader->IsAtEnd()) _end = _lastTime + Info().PictureLength;
}

void FilmFeed::Update(double time) {
  Receive();
  // Of those that are due only the last is wanted; they make room before more are decoded.
  while (!_isSought && _pictures.size() > 1 && IsDue(_pictures[1], time)) {
    _pictures[1].Passed += _pictures[0].Passed + 1;
    DropFirst();
  }
  const bool isBehind = _seek || _pictures.empty() || (!_isSought && IsDue(_pictures.back(), time));
  if (!isBehind || _end) return;
  DecodeMore(time);
  if (Session::IsStepped()) Update(time);
}

void FilmFeed::Take(double time, const std::function<void(FilmPicture&)>& show) {
  Update(time);
  if (!_pictures.empty() && (std::exchange(_isSought, false) || IsDue(_pictures.front(), time))) {
    show(_pictures.front());
    DropFirst();
  }
  DecodeMore(time);
}
