#include <algorithm>
#include <cmath>

#include "audio/filters.h"
#include "data/text.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/manager/clip_finder.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
Handle<AudioClip> FindMusic(std::string_view path) { return ClipFinder::Find(ClipFinder::DefaultMusicPath, path); }

void Empty(AudioSource& source) {
  source.Stop();
  source.SetClip(nullptr);
}

void SetFilter(AudioSource& source, float cutoffFrequency, float lowpassResonanceQ) {
  const Ref<LowPassFilter> filter = source.GetComponent<LowPassFilter>();
  filter->Cutoff = std::clamp(cutoffFrequency, 0.0f, 22000.0f);
  filter->Resonance = std::clamp(lowpassResonanceQ, 1.0f, 10.0f);
  filter->SetEnabled(true);
}
}  // namespace

// ---- Songs ----

bool AudioManager::IsPlayingMusic() const { return _music[0]->IsPlaying() || _music[1]->IsPlaying(); }

Ref<AudioSource> AudioManager::PlayingMusicAudioSource() const { return _music[_music[1]->IsPlaying() ? 1 : 0]; }

std::string AudioManager::PlayingMusicClipName() const {
  const Handle<AudioClip> clip = PlayingMusicClip();
  return clip ? clip->Name() : std::string();
}

void AudioManager::PlayMusic(const Handle<AudioClip>& clip, const MusicStart& start) {
  if (!clip) return;
  const float volume = start.Volume.value_or(MusicVolume);
  const auto isHeard = [&](const Ref<AudioSource>& source) {
    return source->IsPlaying() && source->Clip() == clip && !_musicFadeOut.Holds(source);
  };
  if (std::ranges::any_of(_music, isHeard)) return;
  if (!start.CrossFade || _isMusicPaused || _isMusicMuted) return SwitchMusic(clip, start, volume);

  const bool isAnyPlaying = IsPlayingMusic();
  const int target = _music[0]->IsPlaying() && !_music[1]->IsPlaying() ? 1 : 0;
  AudioSource &next = *_music[target], &last = *_music[1 - target];
  StopMusicFades();
  next.Stop();
  next.SetClip(clip);
  next.SetSample(start.Sample);
  isAnyPlaying ? FadeOutMusic(last) : Empty(last);
  StartFade(_musicFadeIn, {next, 0, volume, start.PlayOneShot ? AudioFade::PlaysOnce : AudioFade::PlaysOn});
}

void AudioManager::SwitchMusic(const Handle<AudioClip>& clip, const MusicStart& start, float volume) {
  StopMusicFades();
  AudioSource& source = *_music[0];
  source.Settings.Volume = volume;
  source.Stop();
  source.SetClip(clip);
  Empty(*_music[1]);
  if (_isMusicPaused) return;
  if (start.PlayOneShot) return source.PlayOneShot(clip);
  source.SetSample(start.Sample);
  source.Play();
}

void AudioManager::StopMusicFades() {
  _musicFadeIn.Running.Stop();
  _musicFadeOut.Running.Stop();
}

// From what is heard now, so that a song that was only just coming does not flare up.
void AudioManager::FadeOutMusic(Ref<AudioSource> source) {
  StartFade(_musicFadeOut, {source, source->Settings.Volume, 0, AudioFade::StopsAtEnd});
}

void AudioManager::PlayMusic(std::string_view path, const MusicStart& start) { PlayMusic(FindMusic(path), start); }

void AudioManager::PlayMusicAtTime(std::string_view path, float seconds) {
  const Handle<AudioClip> clip = FindMusic(path);
  if (clip) PlayMusic(clip, {.CrossFade = false, .Volume = 1, .Sample = int64_t(float(clip->Frequency()) * seconds)});
}

void AudioManager::PlayMusicInSync(const Handle<AudioClip>& clip, bool crossFade) {
  const Ref<AudioSource> playing = _music[_music[0]->IsPlaying() ? 0 : 1];
  const double time = playing->IsPlaying() ? playing->Time() : 0;
  PlayMusic(clip, {.CrossFade = crossFade});
  for (const Ref<AudioSource>& source : _music)
    if (source->Clip() && source->Clip()->Length() >= time) source->SetTime(time);
}

void AudioManager::PlayMusic() {
  _isMusicPaused = false;
  for (const Ref<AudioSource>& source : _music) source->Unpause();
}

void AudioManager::PauseMusic() {
  _isMusicPaused = true;
  for (const Ref<AudioSource>& source : _music) source->Pause();
}

void AudioManager::StopMusic(bool fadeOut) {
  StopMusicFades();
  if (!fadeOut || _isMusicMuted) return Empty(*_music[0]), Empty(*_music[1]);
  const int fading = _music[0]->IsPlaying() && !_music[1]->IsPlaying() ? 0 : 1;
  Empty(*_music[1 - fading]);
  if (IsPlayingMusic()) FadeOutMusic(_music[fading]);
}

void AudioManager::SetMusicAsLooping(bool loop) { _music[0]->Loop = _music[1]->Loop = loop; }

void AudioManager::SetMusicVolume(float volume) {
  if (!_isMusicMuted) PlayingMusicAudioSource()->Settings.Volume = volume;
}

void AudioManager::FadeMusicVolume(float initialVolume, float fadeVolume) {
  if (!_isMusicMuted) StartFade(_musicFadeIn, {PlayingMusicAudioSource(), initialVolume, fadeVolume});
}

void AudioManager::EnableMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ) {
  for (const Ref<AudioSource>& source : _music) SetFilter(*source, cutoffFrequency, lowpassResonanceQ);
}

void AudioManager::DisableMusicLowPassFilter() {
  for (const Ref<AudioSource>& source : _music) source->GetComponent<LowPassFilter>()->SetEnabled(false);
}

// ---- Songs by name ----

bool AudioManager::HoldsMusic(std::string_view name) const {
  return std::ranges::any_of(_music,
                             [&](const auto& source) { return source->Clip() && source->Clip()->Name() == name; });
}

void AudioManager::PlayBackgroundMusic(std::string_view name, std::optional<float> volume, float percent) {
  const float wanted = volume.value_or(BackgroundMusicVolume) * (percent > 0 && percent <= 1 ? percent : 1);
  if (!HoldsMusic(name)) PlayMusic(name, {.Volume = wanted});
}

void AudioManager::PlayBackgroundMusic(std::string_view name, std::string_view percentText) {
  PlayBackgroundMusic(name, {}, ParseFloat(percentText));
}

float AudioManager::ParseFloat(std::string_view text) {
  const std::optional<double> number = ParseNumber(text, NumberStyle::Any);
  return number ? float(*number) : throw FormatError("\"" + std::string(text) + "\" is no number");
}

void AudioManager::ResetBackgroundMusic(std::string_view name) {
  const auto isOther = [&](const auto& source) { return source->Clip() && source->Clip()->Name() != name; };
  if (!HoldsMusic(name) || std::ranges::any_of(_music, isOther)) PlayMusic(name, {.Volume = BackgroundMusicVolume});
}

void AudioManager::PlayBackgroundMusicOnce(std::string_view name) {
  _twoParts.Stop();
  PlayMusic(name, {.Volume = BackgroundMusicVolume, .PlayOneShot = true});
}

void AudioManager::PlayTwoBackgroundMusic(std::string once, std::string loop, std::optional<float> onceVolume,
                                          std::optional<float> loopVolume) {
  _twoParts.Stop();
  _twoParts = StartRoutine(PlayTwoParts(std::move(once), std::move(loop), onceVolume.value_or(BackgroundMusicVolume),
                                        loopVolume.value_or(BackgroundMusicVolume)));
}

void AudioManager::PlayTwoBackgroundMusic(std::string once, std::string loop, std::string_view onceVolumeText,
                                          std::string_view loopVolumeText) {
  PlayTwoBackgroundMusic(std::move(once), std::move(loop), ParseFloat(onceVolumeText), ParseFloat(loopVolumeText));
}

void AudioManager::PlayTwoBackgroundMusicPercentAdjust(std::string once, std::string loop,
                                                       std::string_view oncePercentText,
                                                       std::string_view loopPercentText) {
  const auto volume = [&](std::string_view percent) {
    return BackgroundMusicVolume * (percent.empty() ? 1 : ParseFloat(percent));
  };
  PlayTwoBackgroundMusic(std::move(once), std::move(loop), volume(oncePercentText), volume(loopPercentText));
}

Routine AudioManager::PlayTwoParts(std::string once, std::string loop, float onceVolume, float loopVolume) {
  const Handle<AudioClip> first = FindMusic(once);
  if (!first) co_return;
  PlayMusic(first, {.Volume = onceVolume, .PlayOneShot = true});
  co_await Seconds(float(first->Length()));
  const Ref<AudioSource> holder = _music[_music[0]->Clip() ? 0 : 1];
  if (HoldsMusic(loop)) co_return;
  holder->Stop();
  PlayMusic(loop, {.Volume = loopVolume});
}

// ---- Music of a screen ----

void AudioManager::PlayUIMusic(const Handle<AudioClip>& clip, bool fadeIn) {
  if (!clip) return;
  const bool isSame = _uiMusic->Clip() && _uiMusic->Clip()->Name() == clip->Name();
  const bool isLeaving = _uiMusicFade.Holds(_uiMusic) && _uiMusicFade.Fade.Kind == AudioFade::StopsAtEnd;
  if (isSame && !isLeaving) return PlayUIMusic();
  _uiMusicFade.Running.Stop();
  _uiMusic->SetClip(clip);
  if (fadeIn && !_isMusicMuted) return StartFade(_uiMusicFade, {_uiMusic, 0, UIMusicVolume});
  _uiMusic->Settings.Volume = UIMusicVolume;
  _uiMusic->Play();
}

void AudioManager::PlayUIMusic(std::string_view path, bool fadeIn) { PlayUIMusic(FindMusic(path), fadeIn); }

void AudioManager::PlayUIMusic() {
  if (_uiMusic->Clip() && !_uiMusic->IsPlaying()) _uiMusic->Play();
}

void AudioManager::PauseUIMusic() { _uiMusic->Pause(); }

void AudioManager::StopUIMusic(bool fadeOut) {
  _uiMusicFade.Running.Stop();
  if (!fadeOut) return Empty(*_uiMusic);
  StartFade(_uiMusicFade, {_uiMusic, _uiMusic->Settings.Volume, 0, AudioFade::StopsAtEnd});
}

void AudioManager::SetUIMusicVolume(float volume) {
  if (!_isMusicMuted) _uiMusic->Settings.Volume = volume;
}

void AudioManager::EnableUIMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ) {
  SetFilter(*_uiMusic, cutoffFrequency, lowpassResonanceQ);
}

void AudioManager::DisableUIMusicLowPassFilter() { _uiMusic->GetComponent<LowPassFilter>()->SetEnabled(false); }

// ---- Ducking: the music steps back while something else is heard ----

void AudioManager::PlaySFXWithMusicDucking(const Handle<AudioClip>& clip, float duckedVolume,
                                           float volumeChangePerSecond) {
  if (!clip) return Log::Warning("Requested to play null clip!", this);
  DuckMusic(duckedVolume, float(clip->Length()), volumeChangePerSecond);
  PlaySFX(clip);
}

void AudioManager::DuckMusic(float duckedVolume, float duckingInterval, float volumeChangePerSecond) {
  if (volumeChangePerSecond <= 0) return;
  CancelMusicDucking();
  _volumeBeforeDucking = PlayingMusicAudioSource()->Settings.Volume;
  const float transitionTime = (_volumeBeforeDucking - duckedVolume) / volumeChangePerSecond;
  const float duckedTime = duckingInterval - 2 * transitionTime;
  _ducking = StartRoutine(Duck(_volumeBeforeDucking, transitionTime, duckedTime, duckedVolume));
}

void AudioManager::CancelMusicDucking() {
  if (!_ducking) return;
  SetMusicVolume(_volumeBeforeDucking);
  _ducking.Stop();
}

Routine AudioManager::Duck(float initialVolume, float transitionTime, float duckedTime, float duckedVolume) {
  for (float time = Time::Delta(); time < transitionTime; time += Time::Delta()) {
    SetMusicVolume(std::lerp(initialVolume, duckedVolume, time / transitionTime));
    co_await NextFrame();
  }
  SetMusicVolume(duckedVolume);
  co_await Seconds(duckedTime);
  for (float time = Time::Delta(); time < transitionTime; time += Time::Delta()) {
    SetMusicVolume(std::lerp(duckedVolume, initialVolume, time / transitionTime));
    co_await NextFrame();
  }
  SetMusicVolume(initialVolume);
}
