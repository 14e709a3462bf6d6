/*
 * Runs one loop on the sources handed to it: a beginning played once, the loop itself, and on
 * stopping an end clip, a fade or silence. Play comes before Stop, and the loop counts as having
 * its source just as long as its own clip is set there.
 */
#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "object/log.h"

LoopingAudio::LoopingAudio(std::string id, Ref<AudioSource> beginSource, Ref<AudioSource> loopSource,
                           Handle<AudioClip> beginClip, Handle<AudioClip> loopClip, Handle<AudioClip> endClip)
    : ID(std::move(id)),
      BeginAudioSource(beginSource),
      LoopAudioSource(loopSource),
      BeginAudioClip(std::move(beginClip)),
      LoopAudioClip(std::move(loopClip)),
      EndAudioClip(std::move(endClip)),
      _volume(loopSource ? loopSource->Settings.Volume : 1) {
  if (BeginAudioSource) BeginAudioSource->SetClip(BeginAudioClip);
  if (LoopAudioSource) LoopAudioSource->SetClip(LoopAudioClip);
}

// The service takes a source back by clearing its clip or setting another, so the clip tells
// whether Stop may still touch it.
bool LoopingAudio::HasItsSource() const { return LoopAudioSource && LoopAudioSource->Clip() == LoopAudioClip; }

void LoopingAudio::Play(float fadeInDuration) {
  if (_hasStopped)
    Log::Error(
        "Trying to play a LoopingAudio after it's been stopped. Success isn't guaranteed. You should try to create a "
        "new LoopingAudio instead.",
        this);
  if (!LoopAudioClip || !LoopAudioSource) return;
  LoopAudioSource->SetClip(LoopAudioClip);
  LoopAudioSource->Loop = true;
  if (BeginAudioSource && BeginAudioClip) {
    BeginAudioSource->Play();
    // The loop waits for the beginning's length: after one of 0.1 s it starts 0.1 s later, without
    // the fade.
    LoopAudioSource->PlayDelayed(BeginAudioClip->Length());
  } else {
    LoopAudioSource->Play();
    const auto audio = CoreServices::Get<IAudioService>();
    if (fadeInDuration > 0 && audio) audio->FadeFromSilence(*LoopAudioSource, fadeInDuration, _volume);
  }
  // Lets the loop begin again when its object is switched back on; Stop withdraws this.
  LoopAudioSource->Settings.PlayOnActivation = true;
}

void LoopingAudio::Stop(float fadeOutDuration) {
  _hasStopped = true;
  if (BeginAudioSource && BeginAudioSource->IsPlaying() && BeginAudioSource->Clip() == BeginAudioClip)
    BeginAudioSource->Stop();
  if (HasItsSource()) {
    AudioSource& source = *LoopAudioSource;
    const auto audio = CoreServices::Get<IAudioService>();
    source.Settings.PlayOnActivation = false;
    if (source.IsPlaying() && EndAudioClip) {
      source.Stop();
      source.SetClip(EndAudioClip);
      source.Loop = false;
      source.Play();
    } else if (source.IsPlaying() && fadeOutDuration > 0 && audio) {
      audio->FadeOut(source, fadeOutDuration, false);
    } else {
      source.Stop();
    }
  }
  // Emptied before the call, so a second Stop tells nobody and the service does not count the loop
  // out twice.
  const auto told = std::exchange(Stopped, {});
  told(this);
}
