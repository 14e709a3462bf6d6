#include "game/audio_video/manager/audio_manager.h"

TYPE(AudioManager, "Vantor.Audio.AudioManager") { type.Base<SubjectObserver>(); }

void AudioManager::Initialize() {
  SingletonComponent::Initialize();
  _uisfxAudioSource = OwnObject().AddComponent<AudioSource>();
  _videoAudioSource = OwnObject().AddComponent<AudioSource>();
}

AudioSource& AudioManager::NextSource() {
  const int count = int(_sfxAudioSourceList.size());
  const bool isFree = _currentSFXAudioSource >= 0 && !_sfxAudioSourceList[size_t(_currentSFXAudioSource)]->IsPlaying();
  if (!isFree) _currentSFXAudioSource = (_currentSFXAudioSource + 1) % s_maxSFXAudioSource;
  if (_currentSFXAudioSource == count) {
    _sfxAudioSourceList.push_back(OwnObject().AddComponent<AudioSource>());
    _sfxAudioSourceList.back()->Mute = _isSFXMuted;
  }
  return *_sfxAudioSourceList[size_t(_currentSFXAudioSource)];
}

void AudioManager::MuteSFX(bool isMuted) {
  _isSFXMuted = isMuted;
  for (const Ref<AudioSource>& source : _sfxAudioSourceList) source->Mute = isMuted;
  _uisfxAudioSource->Mute = isMuted;
}

void AudioManager::PlaySFX(const Handle<AudioClip>& clip) {
  if (!clip) return;
  AudioSource& source = NextSource();
  source.Stop();
  source.SetClip(clip);
  source.Play();
}

void AudioManager::PlayUISFX(const Handle<AudioClip>& clip, bool playOneShot) {
  if (!clip) return;
  if (playOneShot) return _uisfxAudioSource->PlayOneShot(clip);
  _uisfxAudioSource->SetClip(clip);
  _uisfxAudioSource->Play();
}
