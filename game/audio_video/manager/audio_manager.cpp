#include "game/audio_video/manager/audio_manager.h"

#include <cmath>

#include "audio/filters.h"
#include "device/app.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(AudioManager, "Vantor.Audio.AudioManager") { type.Base<SubjectObserver>(); }

static const SessionReset s_lifeEventsReset([] {
  for (Event<>* event : {&AudioManager::PostAwake, &AudioManager::PreDestroy, &AudioManager::PostDestroy})
    event->Clear();
});

void AudioManager::Initialize() {
  if (!IsInstanceNull()) return;  // a second one stays mute
  SingletonComponent::Initialize();
  SceneObject& sources = SceneObject::Create("MusicSources", OwnObject());
  const auto addMusic = [&](const char* name, bool loop) {
    SceneObject& object = SceneObject::Create(name, sources);
    object.AddComponent<LowPassFilter>().SetEnabled(false);
    return Ref<AudioSource>(AddSource(object, loop ? UIMusicVolume : MusicVolume, loop));
  };
  _music[0] = addMusic("Music1", false);
  _music[1] = addMusic("Music2", false);
  _uiMusic = addMusic("UIMusic", true);
  _vosfxAudioSource = AddSource(OwnObject(), VOSFXVolume);
  _uisfxAudioSource = AddSource(OwnObject(), SFXVolume);
  _narratorAudioSource = AddSource(OwnObject(), SFXVolume);
  _videoAudioSource = AddSource(OwnObject(), MusicVolume);
  App::FocusChanged.Add(this, &AudioManager::OnFocusChanged);
  _isHeard = true;
  PostAwake();
}

void AudioManager::OnDestroyed() {
  if (_isHeard) PreDestroy();
  StopVOSFX();
  SingletonComponent::OnDestroyed();
  if (_isHeard) PostDestroy();
}

AudioSource& AudioManager::AddSource(SceneObject& object, float volume, bool loop) {
  AudioSource& source = object.AddComponent<AudioSource>();
  source.Settings.PlayOnActivation = false;
  source.Settings.Volume = volume;
  source.Loop = loop;
  return source;
}

bool AudioManager::IsAudioSourcePlaying(const Ref<AudioSource>& audioSource) {
  if (!audioSource) return false;
  if (audioSource->IsPlaying()) return true;
  const Handle<AudioClip> clip = audioSource->Clip();
  return audioSource->Sample() != 0 && clip && audioSource->Sample() != clip->Samples();
}

// ---- Fades ----

void AudioManager::StartFade(FadeSlot& slot, const AudioFade& fade) {
  slot.Running.Stop();
  slot.Fade = fade;
  slot.Running = StartRoutine(Fade(fade));
}

Routine AudioManager::Fade(AudioFade fade) {
  const Ref<AudioSource> source = fade.Source;
  if (!source || !source->Clip()) co_return;
  if (fade.Kind == AudioFade::PlaysOn && !source->IsPlaying()) source->Play();
  if (fade.Kind == AudioFade::PlaysOnce) source->PlayOneShot(source->Clip());
  for (float time = Time::Delta(); time < FadeTime && source; time += Time::Delta()) {
    source->Settings.Volume = std::lerp(fade.InitialVolume, fade.EndVolume, time / FadeTime);
    co_await NextFrame();
  }
  if (!source) co_return;
  source->Settings.Volume = fade.EndVolume;
  if (fade.Kind != AudioFade::StopsAtEnd) co_return;
  source->Stop();
  source->SetClip(nullptr);
}

// ---- All of it ----

void AudioManager::StopAllAudio() {
  StopAllLoopingSFX();
  StopSFX();
  StopMusic(false);
  StopUIMusic(false);
}

void AudioManager::PauseAll() {
  PauseAllLoopingSFX();
  PauseMusic();
  PauseSFX();
  PauseUIMusic();
  PauseUISFX();
  PauseVOSFX();
}

void AudioManager::ResumeAll() {
  ResumeAllLoopingSFX();
  PlayMusic();
  ResumeSFX();
  PlayUIMusic();
  ResumeUISFX();
  ResumeVOSFX();
}

void AudioManager::ResetVolume() {
  for (const Ref<AudioSource>& source : _music) source->Settings.Volume = MusicVolume;
  _uiMusic->Settings.Volume = UIMusicVolume;
  _vosfxAudioSource->Settings.Volume = VOSFXVolume;
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Settings.Volume = SFXVolume;
  for (const Ref<AudioSource>& source : {_uisfxAudioSource, _narratorAudioSource}) source->Settings.Volume = SFXVolume;
}

void AudioManager::OnFocusChanged(bool hasFocus) {
  if (!ShouldHandleFocusChange) return;
  if (!hasFocus && !PauseManager::Instance().IsPaused()) {
    _isHandlingApplicationPause = true;
    PauseAll();
  } else if (hasFocus && _isHandlingApplicationPause) {
    _isHandlingApplicationPause = false;
    ResumeAll();
  }
  ApplicationFocusChanged(hasFocus);
}

// ---- What grown-ups have switched off ----

void AudioManager::MuteMusic(bool isMuted) {
  if (isMuted == _isMusicMuted) return;
  _isMusicMuted = isMuted;
  for (const Ref<AudioSource>& source : {_music[0], _music[1], _uiMusic}) source->Mute = isMuted;
  OnMusicStatusChanged(isMuted);
}

void AudioManager::MuteSFX(bool isMuted) {
  if (isMuted == _isSFXMuted) return;
  _isSFXMuted = isMuted;
  _vosfxAudioSource->Mute = _uisfxAudioSource->Mute = isMuted;
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Mute = isMuted;
  for (const auto& [tag, sound] : _loopingSFXs) sound.Mute(isMuted);
  OnSFXStatusChanged(isMuted);
}

void AudioManager::EnableVO(bool isEnabled) {
  if (isEnabled == _isVOEnabled) return;
  _isVOEnabled = isEnabled;
  if (!isEnabled && IsAudioSourcePlaying(_vosfxAudioSource)) StopVOSFX();
}
