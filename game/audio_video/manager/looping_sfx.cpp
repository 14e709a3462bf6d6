#include "game/audio_video/manager/looping_sfx.h"

#include "audio/audio_clip.h"

namespace {
template <class F>
void ForEachPart(const LoopingSFX& sound, F visit) {
  for (const Ref<AudioSource>& source : {sound.BeginAudioSource, sound.LoopAudioSource, sound.EndAudioSource})
    if (source) visit(*source);
}
}  // namespace

void LoopingSFX::Play() const {
  if (!BeginAudioSource) {
    if (LoopAudioSource) LoopAudioSource->Play();
    return;
  }
  if (BeginAudioSource->IsPlaying() || (LoopAudioSource && LoopAudioSource->IsPlaying())) return;
  BeginAudioSource->Play();
  if (LoopAudioSource) LoopAudioSource->PlayDelayed(BeginAudioSource->Clip()->Length());
}

void LoopingSFX::Stop() const {
  for (const Ref<AudioSource>& source : {BeginAudioSource, LoopAudioSource})
    if (source) source->Stop();
  if (EndAudioSource && !EndAudioSource->IsPlaying()) EndAudioSource->Play();
}

void LoopingSFX::Kill() const {
  ForEachPart(*this, [](AudioSource& source) { source.Stop(); });
}

void LoopingSFX::Pause() const {
  ForEachPart(*this, [](AudioSource& source) { source.Pause(); });
}

void LoopingSFX::Resume() const {
  ForEachPart(*this, [](AudioSource& source) { source.Unpause(); });
}

void LoopingSFX::Mute(bool isMuted) const {
  ForEachPart(*this, [&](AudioSource& source) { source.Mute = isMuted; });
}

bool LoopingSFX::IsRunning() const {
  bool isRunning = false;
  ForEachPart(*this, [&](AudioSource& source) { isRunning |= source.IsPlaying() || source.Sample() > 0; });
  return isRunning;
}

void LoopingSFX::DestroySources() const {
  ForEachPart(*this, [](AudioSource& source) { DestroyLater(Ref<Object>(source)); });
}
