#include "video/video_player.h"

#include <algorithm>
#include <cmath>

#include "audio/audio.h"
#include "audio/audio_source.h"
#include "audio/voice.h"
#include "data/text.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/type.h"
#include "video/film_feed.h"

TYPE(VideoAspect, "Vantor.Engine.VideoAspect") {
  type.Member("None", VideoAspect::None);
  type.Member("FitVertically", VideoAspect::FitVertically);
  type.Member("FitHorizontally", VideoAspect::FitHorizontally);
  type.Member("FitInside", VideoAspect::FitInside);
  type.Member("FitOutside", VideoAspect::FitOutside);
  type.Member("Stretch", VideoAspect::Stretch);
}
TYPE(VideoPlayer, "Vantor.Engine.VideoPlayer") {
  type.Base<Component>();
  type.Field("Clip", &VideoPlayer::_clip);
  type.Field("Loop", &VideoPlayer::Loop);
  type.Field("Fit", &VideoPlayer::Fit);
  type.Method("Play", &VideoPlayer::Play);
  type.Method("Pause", &VideoPlayer::Pause);
  type.Method("Stop", &VideoPlayer::Stop);
}

std::function<std::optional<std::string>(std::string_view)> VideoPlayer::ResolveAddress;

namespace {
constexpr double LongestGap = 0.5;  // seconds without a picture at a film's end

const SessionReset s_videoPlayerReset([] { VideoPlayer::ResolveAddress = nullptr; });
}  // namespace

VideoPlayer::VideoPlayer() : _texture(Texture::Make(1, 1)) { _texture->WrapMode = Wrap::Clamp; }
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetClip(Handle<VideoClip> clip) {
  if (clip && clip == _clip) return;
  Close();
  _clip = std::move(clip);
  _address.clear();
}

void VideoPlayer::SetAddress(std::string address) {
  if (!address.empty() && address == _address) return;
  Close();
  _address = std::move(address);
  _clip = nullptr;
}

void VideoPlayer::Close() {
  StopSound();
  _feed.reset();
  _nextTurn.reset();
  _isPrepared = _isStarted = _isPaused = _wantsPlay = _isSeeking = _hasEnded = false;
  _position = 0;
  ++_course;
}

std::unique_ptr<FilmFeed> VideoPlayer::Open() const {
  std::shared_ptr<const MediaFile> file = _clip ? _clip->File() : nullptr;
  std::optional<std::string> path;
  const bool isWebAddress = _address.find("://") != std::string::npos;
  if (!isWebAddress && !_address.empty()) path = _address;
  if (isWebAddress && ResolveAddress) path = ResolveAddress(_address);
  return std::make_unique<FilmFeed>(
      [file, path, address = _address] {
        if (file) return file;
        if (path) return MediaFile::Open(*path);
        throw IoError(address.empty() ? "There is nothing to play" : "Not fetched yet: " + address);
      },
      _position);
}

void VideoPlayer::Prepare() {
  if (_feed || !IsActiveAndEnabled()) return;
  _feed = Open();
  _askedIn = ::Time::Frame();
}

void VideoPlayer::Play() {
  if (!IsActiveAndEnabled()) {
    return Post([self = Ref<VideoPlayer>(this)] {
      if (self && !self->_wantsPlay) self->Fail("The player is switched off");
    });
  }
  Prepare();
  _wantsPlay = true;
  if (_hasEnded) Seek(0);
  if (std::exchange(_isPaused, false) && _isStarted) GoOnFrom(_position);
}

void VideoPlayer::Pause() {
  if (_isPaused || !_wantsPlay) return;
  _position = Time();
  _isPaused = true;
  StopSound();
}

void VideoPlayer::Stop() {
  _isStarted = _isPaused = _wantsPlay = _isSeeking = false;
  Seek(0);
}

void VideoPlayer::SetTime(double seconds) {
  const double length = _isPrepared ? _feed->Info().Length : 0;
  Seek(Within(seconds, 0, length > 0 ? length : double(Unlimited)));
  _isSeeking = _isPrepared;
}

void VideoPlayer::Seek(double time) {
  StopSound();
  _position = time;
  _hasEnded = false;
  _askedIn = ::Time::Frame();
  ++_course;
  if (_feed) _feed->Seek(time);
}

double VideoPlayer::Pace() const { return double(Speed) * (FollowsGame ? double(::Time::Scale) : 1); }

double VideoPlayer::Time() const {
  const double time = IsPlaying() && !_isSeeking ? _position + (Audio::Now() - _since) * _pace : _position;
  return _feed && _feed->End() ? std::min(time, *_feed->End()) : time;
}

int64_t VideoPlayer::Frame() const { return _isPrepared ? std::llround(_shownTime / _feed->Info().PictureLength) : 0; }

void VideoPlayer::OnDisabled() {
  Close();
  LeaveCamera();
}

void VideoPlayer::OnUpdate() {
  if (_onCamera) FitToCamera();  // a window may change its shape before a picture that stands
  if (!_feed || _hasEnded || _askedIn == ::Time::Frame()) return;
  if (Pace() != _pace && IsPlaying() && !_isSeeking) GoOnFrom(Time());
  int pictures = 0;
  try {
    pictures = ShowDuePicture();
  } catch (const std::exception& error) {
    return Fail(error.what());
  }
  if (!_feed->IsSeeking()) Advance(pictures);
}

std::string VideoPlayer::NameOfFilm() const { return _clip ? _clip->Name() : _address; }

void VideoPlayer::Fail(const std::string& message) {
  Log::Warning("The film " + NameOfFilm() + " cannot be played: " + message, this);
  Close();
  Tell([&] { Failed(message); });
}

int VideoPlayer::ShowDuePicture() {
  if (Loop && _feed->End() && !_nextTurn)
    _nextTurn = std::make_unique<FilmFeed>([file = _feed->File()] { return file; }, 0);
  if (_nextTurn) _nextTurn->Update(0);
  int pictures = 0;
  _feed->Take(Time(), [&](FilmPicture& picture) {
    Show(picture);
    pictures = picture.Passed + 1;
  });
  return pictures;
}

bool VideoPlayer::Tell(const std::function<void()>& raise) {
  const Ref<VideoPlayer> self = this;
  const int course = _course;
  Guarded(self, raise);
  return self && _course == course;
}

void VideoPlayer::Advance(int pictures) {
  if (!std::exchange(_isPrepared, true) && !Tell([&] { Prepared(); })) return;
  if (std::exchange(_isSeeking, false)) {
    GoOnFrom(_position);
    if (!Tell([&] { Seeked(); })) return;
  }
  if (_wantsPlay && !_isStarted && !_isPaused) {
    _isStarted = true;
    GoOnFrom(_position);
    if (!Tell([&] { Started(); })) return;
  }
  if (pictures > 1 && !Tell([&] { FrameDropped(); })) return;
  if (pictures > 0 && SendFrameReady && !Tell([&] { FrameReady(Frame()); })) return;
  if (_voice && !_voice->Source) StopSound();
  const bool isOver = IsPlaying() && _feed->End() && Time() >= *_feed->End();
  if (isOver && (!Loop || (_nextTurn && _nextTurn->IsOpen()))) End();
}

void VideoPlayer::End() {
  StopSound();
  if (Loop) {
    const double length = *_feed->End(), late = (Audio::Now() - _since) * _pace - std::max(length - _position, 0.0);
    _feed = std::move(_nextTurn);
    GoOnFrom(late > 0 && late < length ? late : 0);
  } else {
    const double missing = _feed->Info().Length - *_feed->End();
    if (missing > LongestGap)
      Log::Warning("The film " + NameOfFilm() + " ends " + FixedText(missing, 1) + " s too early", this);
    _isStarted = _wantsPlay = false;
    _hasEnded = true;
    _position = 0;
  }
  Tell([&] { EndReached(); });
}

void VideoPlayer::GoOnFrom(double time) {
  _position = time;
  _since = Audio::Now();
  _pace = Pace();
  if (IsPlaying() && !_isSeeking) StartSound();
}

void VideoPlayer::RouteTrack(int track, Ref<AudioSource> source) {
  if (track == _track && source == _output) return;
  StopSound();
  _track = source ? track : -1;
  _output = source;
  if (IsPlaying()) GoOnFrom(Time());
}

void VideoPlayer::SetTrackVolume(int track, float volume) {
  if (!_ownSource) {
    AudioSource& source = OwnObject().AddComponent<AudioSource>();
    source.Settings.PlayOnActivation = false;
    _ownSource = source;
  }
  _ownSource->Settings.Volume = volume;
  RouteTrack(track, _ownSource);
}

void VideoPlayer::StartSound() {
  StopSound();
  if (!_output || _pace <= 0 || _track < 0 || _track >= int(_feed->Info().Tracks.size())) return;
  ClipSound sound{.File = _feed->File(), .Track = _track};
  try {
    sound.Info = SoundReader(sound.File, _track).Info();
  } catch (const FormatError& error) {
    return Log::Warning(std::string("A film plays without its sound: ") + error.what(), this);
  }
  _voice = std::make_shared<Voice>(*_output, sound);
  _voice->IsOfClip = false;
  _voice->IsOfFilm = true;
  _voice->FadesIn = _position > 0;
  const double first = std::min(std::round(_position * sound.Info.Frequency), double(sound.Info.Samples));
  _voice->Begin(Voices::Clock(), first, double(sound.Info.Frequency) / SoundRate * _pace, false);
  Voices::Add(_voice);
}

void VideoPlayer::StopSound() {
  if (_voice) _voice->Quiet(Voices::Clock());
  _voice = nullptr;
}
