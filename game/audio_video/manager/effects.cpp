#include <algorithm>

#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/manager/clip_finder.h"
#include "object/log.h"
#include "object/random.h"

namespace {
Handle<AudioClip> FindSFX(std::string_view path, bool isLocalized = false) {
  return ClipFinder::Find(ClipFinder::DefaultSFXPath, path, isLocalized);
}
}  // namespace

// ---- Ten sources in turn ----

void AudioManager::PlaySFX(const Handle<AudioClip>& clip, float delay, std::optional<float> volume) {
  if (!clip || _isPausedSFX) return;
  if (delay <= 0) return PlaySFXOnAudioSource(clip, volume.value_or(SFXVolume));
  _delayedSFX.Stop();  // only the latest waits
  _delayedSFX = StartRoutine(PlaySFXWithDelay(clip, delay, volume.value_or(SFXVolume)));
}

Routine AudioManager::PlaySFXWithDelay(Handle<AudioClip> clip, float delay, float volume) {
  co_await Seconds(delay);
  PlaySFXOnAudioSource(clip, volume);
}

void AudioManager::PlaySFX(std::string_view path, bool localized, float delay, float volume) {
  if (!_isPausedSFX) PlaySFX(FindSFX(path, localized), delay, volume);
}

void AudioManager::PlayRandomSFX(const std::vector<Handle<AudioClip>>& clips) {
  if (!clips.empty()) PlaySFX(clips[size_t(Random::Range(0, int(clips.size())))]);
}

void AudioManager::PlayRandomSFX(const std::vector<std::string>& paths, bool localized, float delay) {
  if (!paths.empty()) PlaySFX(paths[size_t(Random::Range(0, int(paths.size())))], localized, delay);
}

AudioSource& AudioManager::NextSFXSource() {
  const int count = int(_sfxAudioSourceList.size());
  const bool isFree =
      _currentSFXAudioSource >= 0 && !IsAudioSourcePlaying(_sfxAudioSourceList[size_t(_currentSFXAudioSource)]);
  if (!isFree) _currentSFXAudioSource = (_currentSFXAudioSource + 1) % s_maxSFXAudioSource;
  if (_currentSFXAudioSource == count) _sfxAudioSourceList.push_back(AddSource(OwnObject(), SFXVolume));
  return *_sfxAudioSourceList[size_t(_currentSFXAudioSource)];
}

void AudioManager::PlaySFXOnAudioSource(const Handle<AudioClip>& clip, float volume) {
  AudioSource& source = NextSFXSource();
  source.Stop();
  source.SetClip(clip);
  source.Settings.Volume = volume;
  source.Mute = _isSFXMuted;
  source.Play();
}

bool AudioManager::IsSFXPlaying(const Handle<AudioClip>& clip) const {
  return std::ranges::any_of(_sfxAudioSourceList,
                             [&](const auto& source) { return source->Clip() == clip && source->IsPlaying(); });
}

void AudioManager::StopSFX(const Handle<AudioClip>& clip) {
  for (const Ref<AudioSource>& source : _sfxAudioSourceList)
    if (source->Clip() == clip) source->Stop();
}

void AudioManager::StopSFX() {
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Stop();
}

void AudioManager::PauseSFX() {
  _isPausedSFX = true;
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Pause();
}

void AudioManager::ResumeSFX() {
  _isPausedSFX = false;
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Unpause();
}

void AudioManager::PauseAllSFX(bool isPaused) {
  isPaused ? PauseSFX() : ResumeSFX();
  isPaused ? PauseUISFX() : ResumeUISFX();
  isPaused ? PauseVOSFX() : ResumeVOSFX();
}

Ref<AudioSource> AudioManager::GetCurrentSFXAudioSource() const {
  return _currentSFXAudioSource < 0 ? Ref<AudioSource>() : _sfxAudioSourceList[size_t(_currentSFXAudioSource)];
}

// ---- Buttons ----

void AudioManager::PlayUISFX(const Handle<AudioClip>& clip, bool playOneShot) {
  if (!clip) return;
  if (playOneShot) return _uisfxAudioSource->PlayOneShot(clip);
  _uisfxAudioSource->SetClip(clip);
  _uisfxAudioSource->Play();
}

void AudioManager::PlayUISFX(std::string_view path) { PlayUISFX(FindSFX(path)); }

void AudioManager::PauseUISFX() { _uisfxAudioSource->Pause(); }

void AudioManager::ResumeUISFX() { _uisfxAudioSource->Unpause(); }

void AudioManager::StopUISFX() {
  _uisfxAudioSource->Stop();
  _uisfxAudioSource->SetClip(nullptr);
}

// ---- The sound of films ----

void AudioManager::PlayVideoSource(const Handle<AudioClip>& clip, bool looping) {
  _videoAudioSource->SetClip(clip);
  _videoAudioSource->Loop = looping;
  _videoAudioSource->Play();
}

// ---- Voices ----

void AudioManager::PlayVOSFX(const Handle<AudioClip>& clip, float percentVolumeAdjustment) {
  if (!clip || _isPausedVOSFX || !_isVOEnabled) return;
  StopVOSFX();
  _vosfxAudioSource->SetClip(clip);
  _vosfxAudioSource->Settings.Volume = VOSFXVolume * percentVolumeAdjustment;
  _vosfxAudioSource->Mute = false;  // voices have a switch of their own
  _vosfxAudioSource->Play();
  _vosfxUpdate = StartRoutine(AwaitVOSFX());
}

void AudioManager::PlayVOSFX(std::string_view path) {
  if (_isPausedVOSFX || !_isVOEnabled) return;
  if (!UseAddressedVO) return PlayVOSFX(ClipFinder::Find(ClipFinder::DefaultVOPath, path, UseLocalizedVO));
  std::vector<std::string> keys;
  if (UseLocalizedVO)
    keys = AddressedAudioClip::LocalizedKeys(path);
  else
    keys.push_back(std::string(ClipFinder::DefaultVOPath) + std::string(path));
  keys.emplace_back(path);
  auto voice = std::make_unique<AddressedAudioClip>();
  if (!voice->Load(AddressedAudioClip::FindKey(keys))) return;
  PlayVOSFX(voice->Audio());
  _addressedVOSFX = std::move(voice);
}

Routine AudioManager::AwaitVOSFX() {
  while (IsAudioSourcePlaying(_vosfxAudioSource)) co_await NextFrame();
  _vosfxUpdate = {};
  StopVOSFX();
}

void AudioManager::StopVOSFX() {
  _vosfxUpdate.Stop();
  if (_vosfxAudioSource) {
    _vosfxAudioSource->Stop();
    _vosfxAudioSource->SetClip(nullptr);
  }
  _addressedVOSFX.reset();
  if (const auto complete = VOSFXComplete) complete();  // it may ask for another voice
}

void AudioManager::PauseVOSFX() {
  _isPausedVOSFX = true;
  _vosfxAudioSource->Pause();
}

void AudioManager::ResumeVOSFX() {
  _isPausedVOSFX = false;
  _vosfxAudioSource->Unpause();
}

// ---- Loops ----

void AudioManager::PlayLoopingSFX(const std::string& tag, const LoopingSFXStart& start) {
  if (!start.LoopClip) return;
  if (_loopingSFXs.contains(tag)) {
    if (!_isPausedLoopingSFX) {
      _loopingSFXs[tag].Kill();
      StartLoop(tag, start.FadeIn, start.Volume);
    }
    return Log::Warning("Can't play the looping SFX, \"" + tag + "\" already exists in the AudioManager.", this);
  }

  const auto add = [&](const Handle<AudioClip>& clip, bool loop) {
    if (!clip) return Ref<AudioSource>();
    AudioSource& source = AddSource(OwnObject(), start.Volume, loop);
    source.Mute = _isSFXMuted;
    source.SetClip(clip);
    return Ref<AudioSource>(source);
  };
  _loopingSFXs[tag] = {.BeginAudioSource = start.FadeIn ? nullptr : add(start.BeginClip, false),
                       .LoopAudioSource = add(start.LoopClip, true),
                       .EndAudioSource = start.FadeIn ? nullptr : add(start.EndClip, false),
                       .Volume = start.Volume};
  if (!_isPausedLoopingSFX) StartLoop(tag, start.FadeIn, start.Volume);
}

void AudioManager::StartLoop(const std::string& tag, bool fadeIn, float volume) {
  const LoopingSFX& sound = _loopingSFXs[tag];
  _loopRoutines[tag].Running.Stop();
  if (fadeIn && !_isSFXMuted) return StartLoopRoutine(tag, Fade({sound.LoopAudioSource, 0, volume}), false);
  sound.LoopAudioSource->Settings.Volume = volume;
  sound.Play();
}

void AudioManager::StartLoopRoutine(const std::string& tag, Routine routine, bool isFadingOut) {
  _loopRoutines[tag].Running.Stop();
  _loopRoutines[tag] = {StartStoppableRoutine(*this, std::move(routine)), isFadingOut};
}

void AudioManager::StopLoopingSFX(const std::string& tag, bool fadeOut) {
  const auto found = _loopingSFXs.find(tag);
  if (found == _loopingSFXs.end()) return;
  const LoopRoutine& present = _loopRoutines[tag];
  if (present.Running && present.IsFadingOut) return;
  const LoopingSFX& sound = found->second;
  if (fadeOut && !_isSFXMuted) {
    const AudioFade fade{sound.LoopAudioSource, sound.Volume, 0, AudioFade::StopsAtEnd};
    return StartLoopRoutine(tag, RemoveLoopAfter(tag, Fade(fade)), true);
  }
  sound.Stop();
  StartLoopRoutine(tag, RemoveLoopAfter(tag, AwaitSilence(tag)), false);
}

Routine AudioManager::AwaitSilence(std::string tag) {
  while (_loopingSFXs.contains(tag) && _loopingSFXs[tag].IsRunning()) co_await NextFrame();
}

Routine AudioManager::RemoveLoopAfter(std::string tag, Routine ending) {
  co_await ending;
  _loopRoutines.erase(tag);
  RemoveLoopingSFX(tag);
}

void AudioManager::PauseLoopingSFX(const std::string& tag) {
  if (IsLoopingSFXPlaying(tag)) _loopingSFXs[tag].Pause();
}

void AudioManager::ResumeLoopingSFX(const std::string& tag) {
  if (IsLoopingSFXPlaying(tag)) _loopingSFXs[tag].Resume();
}

void AudioManager::RemoveLoopingSFX(const std::string& tag) {
  const auto found = _loopingSFXs.find(tag);
  if (found == _loopingSFXs.end()) return;
  _loopRoutines[tag].Running.Stop();
  _loopRoutines.erase(tag);
  found->second.Kill();
  found->second.DestroySources();
  _loopingSFXs.erase(found);
}

void AudioManager::StopAllLoopingSFX() {
  while (!_loopingSFXs.empty()) RemoveLoopingSFX(std::string(_loopingSFXs.begin()->first));
}

void AudioManager::PauseAllLoopingSFX() {
  _isPausedLoopingSFX = true;
  for (const auto& [tag, sound] : _loopingSFXs) sound.Pause();
}

void AudioManager::ResumeAllLoopingSFX() {
  _isPausedLoopingSFX = false;
  for (const auto& [tag, sound] : _loopingSFXs) sound.Resume();
}
