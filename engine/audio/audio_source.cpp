#include "audio/audio_source.h"

#include <algorithm>
#include <cmath>

#include "audio/audio.h"
#include "audio/audio_clip.h"
#include "audio/mixer.h"
#include "audio/voice.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(FalloffKind, "Vantor.Engine.FalloffKind") {
  type.Member("Inverse", FalloffKind::Inverse);
  type.Member("Linear", FalloffKind::Linear);
}
TYPE(SourceSettings, "Vantor.Engine.SourceSettings") {
  type.Field("Volume", &SourceSettings::Volume);
  type.Field("Pitch", &SourceSettings::Pitch);
  type.Field("Pan", &SourceSettings::Pan);
  type.Field("SpatialBlend", &SourceSettings::SpatialBlend);
  type.Field("MinDistance", &SourceSettings::MinDistance);
  type.Field("MaxDistance", &SourceSettings::MaxDistance);
  type.Field("Falloff", &SourceSettings::Falloff);
  type.Field("Spatialize", &SourceSettings::Spatialize);
  type.Field("PlayOnActivation", &SourceSettings::PlayOnActivation);
}
TYPE(AudioSource, "Vantor.Engine.AudioSource") {
  type.Base<Component>();
  type.Field("Clip", &AudioSource::Clip, &AudioSource::SetClip);
  type.Field("Settings", &AudioSource::Settings);
  type.Field("Output", &AudioSource::NamedOutput, &AudioSource::SetNamedOutput);
  type.Field("Loop", &AudioSource::Loop);
  type.Field("Mute", &AudioSource::Mute);
  type.Method("Play", &AudioSource::Play);
  type.Method("Stop", &AudioSource::Stop);
}
TYPE(AudioListener, "Vantor.Engine.AudioListener") { type.Base<Component>(); }

namespace {
constexpr double HighestPitch = 8;
constexpr float Widest = 2 / 3.0f;  // pan at the picture's edge

std::vector<Ref<AudioListener>> s_listeners;  // in the order of being switched on

Ref<AudioListener> Listener() {
  while (!s_listeners.empty() && !s_listeners.back()) s_listeners.pop_back();
  return s_listeners.empty() ? Ref<AudioListener>() : s_listeners.back();
}
}  // namespace

float AudioListener::PanOf(Vec3 place) {
  constexpr float HeadSize = 0.5f;
  const Ref<AudioListener> ears = Listener();
  if (!ears) return 0;
  const SceneObject& head = ears->OwnObject();
  const Vec3 way = glm::inverse(head.Rotation()) * (place - head.Position());
  const Ref<Camera> camera = way.z > HeadSize ? head.GetComponent<Camera>() : Ref<Camera>();
  // What is as near as the ears themselves comes from all sides.
  const float side = camera ? 2 * camera->WorldToViewport(place).x - 1 : way.x / std::max(glm::length(way), HeadSize);
  return Widest * std::clamp(side, -1.0f, 1.0f);
}

bool AudioListener::Sees(Vec3 place) { return std::abs(PanOf(place)) < Widest; }

void AudioListener::OnEnabled() { s_listeners.push_back(this); }
void AudioListener::OnDisabled() { std::erase(s_listeners, Ref<AudioListener>(this)); }

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::OnEnabled() {
  if (Settings.PlayOnActivation) Play();
}
void AudioSource::OnDisabled() { Stop(); }

Handle<AudioClip> AudioSource::Clip() const { return _clip; }

void AudioSource::SetClip(Handle<AudioClip> clip) {
  if (clip == _clip) return;
  LetGo(_voice);
  _rest = 0;
  _clip = std::move(clip);
  EndPauseIfIdle();
}

void AudioSource::SetNamedOutput(Handle<NamedAudioGroup> output) {
  Output = output ? output->Group() : nullptr;
  _namedOutput = std::move(output);
}

// A clip whose file could not be read has no samples, and counts as missing.
bool AudioSource::MayPlay(const Handle<AudioClip>& clip) const {
  return IsActiveAndEnabled() && clip && clip->Samples() > 0;
}

bool AudioSource::IsRunning() const { return _voice && (_isPaused || Voices::Clock() < _voice->End()); }

bool AudioSource::IsPlaying() const {
  if (_isPaused) return false;
  const auto sounds = [](const std::shared_ptr<Voice>& voice) { return Voices::Clock() < voice->End(); };
  return IsRunning() || std::any_of(_oneShots.begin(), _oneShots.end(), sounds);
}

double AudioSource::StepOf(int frequency) const {
  return Within<double>(Settings.Pitch, 0, HighestPitch) * frequency / SoundRate;
}

void AudioSource::Play() {
  if (!MayPlay(_clip)) return;
  const bool goesOn = _isPaused && _voice;
  Unpause();
  if (!goesOn) Begin(Voices::Clock());
}

void AudioSource::PlayAt(double time) { PlayDelayed(time - Audio::Now()); }

void AudioSource::PlayDelayed(double seconds) {
  if (!MayPlay(_clip)) return;
  Unpause();
  Begin(Voices::After(seconds));
}

void AudioSource::Begin(int64_t start) {
  const double position = _voice ? 0 : _rest;
  LetGo(_voice);
  _rest = 0;
  _voice = std::make_shared<Voice>(*this, _clip->Open());
  _voice->Clip = _clip;
  _voice->Begin(start, position, StepOf(_clip->Frequency()), Loop);
  Voices::Add(_voice);
}

void AudioSource::PlayOneShot(Handle<AudioClip> clip, float volume) {
  if (!MayPlay(clip)) return;
  const int64_t now = Voices::Clock();
  if (!_isPaused) std::erase_if(_oneShots, [&](const auto& voice) { return voice->End() <= now; });
  auto voice = std::make_shared<Voice>(*this, clip->Open());
  voice->Clip = clip;
  voice->IsOfClip = false;
  voice->Volume = Within(volume, 0, 1);
  voice->Begin(now, 0, StepOf(clip->Frequency()), false);
  if (_isPaused) voice->Quiet(now);
  Voices::Add(voice);
  _oneShots.push_back(std::move(voice));
}

void AudioSource::StopAt(double time) {
  if (!IsRunning()) return;
  _voice->Cut = Voices::After(time - Audio::Now());
  _voice->IsCutNew = !_isPaused;
  if (_isPaused) _voice->Cut += _voice->Held - Voices::Clock();  // counted from when it goes on
}

void AudioSource::LetGo(std::shared_ptr<Voice>& voice) {
  if (voice) voice->Quiet(Voices::Clock());
  voice = nullptr;
}

void AudioSource::Stop() {
  LetGo(_voice);
  for (std::shared_ptr<Voice>& voice : _oneShots) LetGo(voice);
  _oneShots.clear();
  _rest = 0;
  _isPaused = false;
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  const int64_t now = Voices::Clock();
  if (!IsRunning()) _voice = nullptr;
  std::erase_if(_oneShots, [&](const auto& voice) { return voice->End() <= now; });
  if (_voice) _voice->Quiet(now);
  for (const std::shared_ptr<Voice>& voice : _oneShots) voice->Quiet(now);
  _isPaused = true;
}

void AudioSource::Unpause() {
  if (!_isPaused) return;
  _isPaused = false;
  const auto goOn = [](std::shared_ptr<Voice>& voice) {
    if (voice->IsHeldNew) {  // nothing of the pause was heard
      voice->Held = Never;
      voice->IsHeldNew = false;
      return;
    }
    voice = voice->Continued(Voices::Clock());
    Voices::Add(voice);
  };
  if (_voice) goOn(_voice);
  for (std::shared_ptr<Voice>& voice : _oneShots) goOn(voice);
}

void AudioSource::EndPauseIfIdle() {
  if (!_voice && _oneShots.empty()) _isPaused = false;
}

double AudioSource::Position() const {
  if (IsRunning()) return _voice->PositionAt(Voices::Clock());
  return _voice ? 0 : _rest;
}

double AudioSource::Time() const { return _clip && _clip->Frequency() ? Position() / _clip->Frequency() : 0; }
int64_t AudioSource::Sample() const { return int64_t(Position()); }

void AudioSource::SetTime(double seconds) {
  if (!_clip) return;
  SetSample(int64_t(Within(seconds, 0, _clip->Length()) * _clip->Frequency() + 0.5));
}

void AudioSource::SetSample(int64_t sample) {
  if (!_clip) return;
  sample = std::clamp<int64_t>(sample, 0, _clip->Samples());
  if (!IsRunning()) {
    _voice = nullptr;
    _rest = double(sample);
    return;
  }
  const int64_t now = Voices::Clock();
  auto moved = std::make_shared<Voice>(*_voice);
  moved->Feed = std::make_shared<VoiceFeed>(moved->Sound);
  if (_isPaused) {  // heard once it goes on
    const bool hadBegun = moved->Start < moved->Held;
    moved->Before =
        moved->Now = {hadBegun ? moved->Held : moved->Start, double(sample), moved->Now.Step, moved->Now.Loops};
    moved->IsHeldNew = false;
    _voice = std::move(moved);
    return;
  }
  moved->FadesIn = _voice->Start < now;
  const bool isStartNew = _voice->IsStartNew || _voice->Start <= now;
  moved->Begin(std::max(_voice->Start, now), double(sample), _voice->Now.Step, _voice->Now.Loops);
  moved->IsStartNew = isStartNew;
  LetGo(_voice);
  _voice = std::move(moved);
  Voices::Add(_voice);
}

AudioSource::Loudness AudioSource::Hear() const {
  if (Mute) return {0, 0};
  float volume = Within(Settings.Volume, 0, 1);
  if (Output) volume *= Output->Gain();
  float pan = Settings.Pan;

  const float blend = Within(Settings.SpatialBlend, 0, 1);
  if (const Ref<AudioListener> ears = Listener(); ears && blend > 0) {
    const float distance = glm::distance(OwnObject().Position(), ears->OwnObject().Position());
    const float nearest = std::max(Settings.MinDistance, 0.01f), farthest = std::max(Settings.MaxDistance, nearest);
    const float counted = std::clamp(distance, nearest, farthest);
    const float near = Settings.Falloff == FalloffKind::Inverse ? nearest / counted
                       : farthest > nearest                     ? (farthest - counted) / (farthest - nearest)
                                                                : 1;
    volume *= 1 + (near - 1) * blend;
    pan += (AudioListener::PanOf(OwnObject().Position()) - pan) * blend;
  }
  if (std::isnan(volume + pan)) return {0, 0};  // an object that was flung nowhere
  pan = std::clamp(pan, -1.0f, 1.0f);
  return {volume * std::min(1.0f, 1 - pan), volume * std::min(1.0f, 1 + pan)};
}
