#pragma once
// LoopingSFX: a sound that begins, goes on, and ends, each part on a source of its own.
#include "audio/audio_source.h"

struct LoopingSFX {
  Ref<AudioSource> BeginAudioSource;  // may be missing, and so may the end
  Ref<AudioSource> LoopAudioSource;
  Ref<AudioSource> EndAudioSource;
  float Volume = 1;

  void Play() const;
  void Stop() const;  // with its end
  void Kill() const;  // without it
  void Pause() const;
  void Resume() const;
  void Mute(bool isMuted) const;

  bool IsRunning() const;  // or paused
  void DestroySources() const;
};
