#include "video/video_player.h"

#include <algorithm>
#include <cmath>

#include "audio/audio.h"
#include "audio/audio_source.h"
#include "audio/voice.h"
#include "loop/session.h"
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
const SessionReset s_reset([] { VideoPlayer::ResolveAddress = nullptr; });
}  // namespace

VideoPlayer::VideoPlayer() : _texture(Texture::Make(1, 1)) {}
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
}

std::unique_ptr<FilmFeed> VideoPlayer::Open(double time) const {
  std::shared_ptr<const MediaFile> file = _clip ? _clip->File() : nullptr;
  std::optional<std::string> path;
  if (!file && !_address.empty())
    path = _address.find("://") == _address.npos ? _address : ResolveAddress ? ResolveAddress(_address) : std::nullopt;
  return std::make_unique<FilmFeed>(
      [file, path, address = _address] {
        if (file) return file;
        if (path) return MediaFile::Open(*path);
        throw IoError(address.empty() ? "There is nothing to play" : "Not fetched yet: " + address);
      },
      time);
}

void VideoPlayer::Prepare() {
  if (!_feed && IsActiveAndEnabled()) _feed = Open(_position);
}

void VideoPlayer::Play() {
  if (!IsActiveAndEnabled()) return;
  Prepare();
  _wantsPlay = true;
  if (std::exchange(_hasEnded, false)) _feed->Seek(0);
  if (!std::exchange(_isPaused, false) || !_isStarted) return;
  GoOnFrom(_position);
}

void VideoPlayer::Pause() {
  if (_isPaused || !_wantsPlay) return;
  _position = Time();
  _isPaused = true;
  StopSound();
}

void VideoPlayer::Stop() {
  StopSound();
  _isStarted = _isPaused = _wantsPlay = false;
  _position = 0;
  _nextTurn.reset();
  if (_isPrepared) _feed->Seek(0);
  _hasEnded = false;
}

double VideoPlayer::Time() const {
  if (!IsPlaying() || _isSeeking) return _position;
  const double end = _feed->End().value_or(std::max(_feed->Info().Length, _position));
  return std::min(_position + Audio::Now() - _since, end);
}

void VideoPlayer::SetTime(double seconds) {
  _position = std::max(seconds, 0.0);
  if (!_isPrepared) return;
  _hasEnded = false;
  if (_feed->Info().Length > 0) _position = std::min(_position, _feed->Info().Length);
  _feed->Seek(_position);
  _isSeeking = true;
  StopSound();
}

int64_t VideoPlayer::Frame() const { return _isPrepared ? std::llround(_shownTime / _feed->Info().PictureLength) : 0; }

void VideoPlayer::OnDisabled() {
  Close();
  if (_onCamera) ShowOnCamera({}, false);
}

void VideoPlayer::OnUpdate() {
  if (!_feed || _hasEnded) return;
  const Ref<VideoPlayer> self = this;
  try {
    Advance();
  } catch (const std::exception& error) {
    if (!self) throw;
    const std::string message = error.what();
    const std::string name = _clip ? _clip->Name() : _address;
    Close();
    Log::Warning("The film " + name + " cannot be played: " + message, this);
    Failed(message);
  }
}

// Handlers may do anything, so each event is followed by a look at what is left.
void VideoPlayer::Advance() {
  const Ref<VideoPlayer> self = this;
  const auto tell = [&](const Event<>& event) {
    FilmFeed* feed = _feed.get();
    Guarded(self, [&] { event(); });
    return self && _feed.get() == feed;
  };

  _feed->Update(Time(), Session::IsStepped());
  if (!_feed->IsOpen() || _feed->IsSeeking()) return;
  int passed = 0;
  const std::optional<FilmPicture> picture = _isPrepared ? _feed->Take(Time(), passed) : _feed->TakeNext();
  if (!_isPrepared && !picture) throw FormatError("It has no picture");
  if (picture) Show(*picture);

  if (!std::exchange(_isPrepared, true) && !tell(Prepared)) return;
  if (std::exchange(_isSeeking, false)) {
    GoOnFrom(_position);
    if (!tell(Seeked)) return;
  }
  if (_wantsPlay && !_isStarted && !_isPaused) {
    _isStarted = true;
    GoOnFrom(_position);
    if (!tell(Started)) return;
  }
  if (picture && passed > 0 && _isStarted && !tell(FrameDropped)) return;
  if (picture && SendFrameReady) {
    Guarded(self, [&] { FrameReady(Frame()); });
    if (!self || !_feed) return;
  }
  if (_voice && !_voice->Source) StopSound();
  if (!IsPlaying() || !_feed->End()) return;
  if (Loop && !_nextTurn) _nextTurn = Open(0);
  if (_nextTurn) _nextTurn->Update(0, Session::IsStepped());
  if (Time() >= *_feed->End() && (!Loop || _nextTurn->IsOpen())) End();
}

void VideoPlayer::End() {
  const double late = _position + Audio::Now() - _since - *_feed->End();
  StopSound();
  if (Loop) {
    _feed = std::move(_nextTurn);
    GoOnFrom(std::max(late, 0.0));
  } else {
    _isStarted = _wantsPlay = false;
    _hasEnded = true;
    _position = 0;
  }
  EndReached();
}

void VideoPlayer::GoOnFrom(double time) {
  _position = time;
  _since = Audio::Now();
  if (IsPlaying()) StartSound();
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
  if (!_output || _track < 0 || _track >= int(_feed->Info().Tracks.size())) return;
  ClipSound sound;
  sound.File = _feed->File();
  sound.Track = _track;
  sound.Info = SoundReader(sound.File, _track).Info();
  _voice = std::make_shared<Voice>(*_output, sound);
  _voice->IsOfClip = false;
  _voice->IsOfFilm = true;
  _voice->FadesIn = _position > 0;
  _voice->Begin(Voices::Clock(), _position * sound.Info.Frequency, double(sound.Info.Frequency) / SoundRate, false);
  Voices::Add(_voice);
}

void VideoPlayer::StopSound() {
  if (_voice) _voice->Quiet(Voices::Clock());
  _voice = nullptr;
}
