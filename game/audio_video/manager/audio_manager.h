#pragma once
// AudioManager: sounds that belong to no place in a room.
//
//   AudioManager::Instance().PlayUISFX(tap);
#include <vector>

#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "game/core/services/singleton.h"

class AudioManager : public SingletonComponent<AudioManager> {
  DESCRIBED;

 public:
  // Of a few sources in turn: with all of them busy, the sound that began first is cut off.
  void PlaySFX(const Handle<AudioClip>& clip);
  // On one source. One-shots overlap; else the sound replaces what the source plays.
  void PlayUISFX(const Handle<AudioClip>& clip, bool playOneShot = true);

  // That of all films.
  Ref<AudioSource> VideoAudioSource() const { return _videoAudioSource; }

  // What grown-ups have switched off.
  bool IsMusicMuted() const { return _isMusicMuted; }
  bool IsSFXMuted() const { return _isSFXMuted; }
  bool IsVOEnabled() const { return _isVOEnabled; }
  void MuteMusic(bool isMuted) { _isMusicMuted = isMuted; }  // whoever plays music follows
  void MuteSFX(bool isMuted);
  void EnableVO(bool isEnabled) { _isVOEnabled = isEnabled; }

  bool ShouldHandleFocusChange = true;  // whether a window that another one covers holds its sounds

 protected:
  void Initialize() override;

 private:
  AudioSource& NextSource();

  bool _isMusicMuted = false, _isSFXMuted = false, _isVOEnabled = true;
  static constexpr int s_maxSFXAudioSource = 10;
  std::vector<Ref<AudioSource>> _sfxAudioSourceList;
  int _currentSFXAudioSource = -1;
  Ref<AudioSource> _uisfxAudioSource, _videoAudioSource;
};
