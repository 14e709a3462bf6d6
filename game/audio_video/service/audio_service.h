#pragma once
// IAudioService: the sounds of rooms. Each plays through a group of the mixer, known by its name, on a source that the
// service lends. Where no service is registered, there are no sounds.
//
//   audio->PlayAudio(clink, "StageSFX", cup->GetComponent<AudioSource>());      // sounds like that source, and there
//   std::shared_ptr<LoopingAudio> song = audio->PlayLoopingAudio({.LoopClip = tune, .MixerGroup = "BackgroundMusic"});
//   song->Stop(0.5f);
#include <memory>
#include <string>
#include <string_view>

#include "assets/asset.h"
#include "object/event.h"
#include "object/maths.h"

class AudioClip;
class AudioGroup;
class AudioSource;
class SceneObject;

// A loop that was begun. Whoever keeps it can stop it, once.
class LoopingAudio : public Object {
 public:
  Event<Ref<LoopingAudio>> Stopped;

  std::string ID;
  const Ref<AudioSource> BeginAudioSource, LoopAudioSource;
  const Handle<AudioClip> BeginAudioClip, LoopAudioClip, EndAudioClip;

  LoopingAudio(std::string id, Ref<AudioSource> beginSource, Ref<AudioSource> loopSource, Handle<AudioClip> beginClip,
               Handle<AudioClip> loopClip, Handle<AudioClip> endClip);

  void Play(float fadeInDuration);  // from the beginning, which is never faded
  void Stop(float fadeOutDuration);
  bool HasItsSource() const;  // a thing that is switched off loses it, unless its loops are limited

 private:
  const float _volume;
  bool _hasStopped = false;
};

struct LoopSettings {
  Handle<AudioClip> LoopClip;
  std::string ID;
  Handle<AudioClip> BeginClip, EndClip;  // once before and after it
  std::string MixerGroup;
  Ref<AudioSource> Template;
  float FadeInDuration = 0;
  int MaxConcurrent = -1;  // above 0: no more with that ID are heard at once, the others wait unheard
};

// Settings for one sound that begins now, where that thing stands in the picture: for things without a source of their
// own. What lies on a screen is heard in the middle.
Ref<AudioSource> HeardAt(const SceneObject& thing);
Ref<AudioSource> HeardAt(Vec3 place);

class IAudioService {
 public:
  virtual ~IAudioService() = default;
  // One that PlayAudio had begun. Empty if it is gone together with its thing.
  Event<Ref<IAudioService>, Ref<AudioSource>> PlaybackEnded;

  virtual void FadeIn(Ref<AudioSource> audioSource, float duration) = 0;  // to full volume
  virtual void FadeIn(std::string_view mixerGroupName, float duration) = 0;
  // Then it stops. From full volume, unless the present one is preserved or it is fading already.
  virtual void FadeOut(Ref<AudioSource> audioSource, float duration, bool preserveCurrentVolume) = 0;
  virtual void FadeOut(std::string_view mixerGroupName, float duration, bool preserveCurrentVolume) = 0;
  virtual void FadeFromSilence(AudioSource& audioSource, float duration, float volume) = 0;

  virtual void Pause(std::string_view mixerGroupName) = 0;  // with all groups below it
  virtual void Resume(std::string_view mixerGroupName) = 0;
  virtual void SetSnapshot(std::string_view snapshotName, float duration) = 0;
  virtual Ref<AudioGroup> GetMixerGroup(std::string_view groupName) const = 0;

  // Plays as the template is set, on its object if it is a 3D one.
  virtual Ref<AudioSource> PlayAudio(Handle<AudioClip> clip, std::string_view mixerGroup,
                                     Ref<AudioSource> settings = {}, float fadeInDuration = 0) = 0;
  virtual std::shared_ptr<LoopingAudio> PlayLoopingAudio(const LoopSettings& loop) = 0;
};
