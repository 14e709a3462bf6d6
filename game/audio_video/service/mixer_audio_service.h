#pragma once
// AudioService: lends sources out of two pools, those of the ears and those of things in the room, and hears when their
// sounds end. Once there are as many as play together, it makes no new ones.
#include <map>
#include <unordered_map>
#include <vector>

#include "audio/mixer.h"
#include "game/audio_video/service/audio_service.h"
#include "loop/routine.h"
#include "scene/component.h"

class AudioService : public Component, public IAudioService {
  DESCRIBED;

 public:
  static AudioService& Create(std::vector<Handle<AudioMixer>> mixers);  // on an object that outlives all scenes

  void FadeIn(Ref<AudioSource> audioSource, float duration) override;
  void FadeIn(std::string_view mixerGroupName, float duration) override;
  void FadeOut(Ref<AudioSource> audioSource, float duration, bool preserveCurrentVolume) override;
  void FadeOut(std::string_view mixerGroupName, float duration, bool preserveCurrentVolume) override;
  void FadeFromSilence(AudioSource& audioSource, float duration, float volume) override;
  void Pause(std::string_view mixerGroupName) override;
  void Resume(std::string_view mixerGroupName) override;
  void SetSnapshot(std::string_view snapshotName, float duration) override;
  Ref<AudioGroup> GetMixerGroup(std::string_view groupName) const override;
  Ref<AudioSource> PlayAudio(Handle<AudioClip> clip, std::string_view mixerGroup, Ref<AudioSource> settings,
                             float fadeInDuration) override;
  std::shared_ptr<LoopingAudio> PlayLoopingAudio(const LoopSettings& loop) override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  struct PooledSource {
    Ref<AudioSource> Source;
    bool IsClaimed = false;    // in this frame
    bool AwaitsEnd = false;    // begun by PlayAudio: its end is to be reported
    bool IsPreserved = false;  // of a limited loop, until that is stopped
    bool IsHeld = false;       // paused here; before its first sample nothing else tells that from a free one
  };
  using Pool = std::vector<PooledSource>;

  static bool IsInUse(const PooledSource& pooled);
  AudioSource& TakeSource(std::string_view mixerGroup, const Ref<AudioSource>& settings);
  template <class F>
  void ForEachSource(F visit);
  template <class F>
  void ForEachSourceOf(std::string_view mixerGroup, F visit);

  void Limit(LoopingAudio& loop, int maxConcurrent);
  void OnLimitedLoopStopped(Ref<LoopingAudio> loop);
  PooledSource& PooledOf(const AudioSource& source);

  void StartFade(AudioSource& source, float volume, float duration);
  bool StopFade(const AudioSource& source);  // whether there was one
  Routine Fade(Ref<AudioSource> source, float volume, float duration);

  static void Hold(PooledSource& pooled);
  void LetGoOn();
  void OnFocusChanged(bool hasFocus);
  void ReportEnded(Pool& pool);
  void FollowMutes();

  std::vector<Handle<AudioMixer>> _mixers;
  Ref<SceneObject> _2dAudioParent, _3dAudioParent;
  Pool _2dAudioSources, _3dAudioSources;
  std::vector<Ref<AudioGroup>> _pausedMixers;
  bool _isHandlingApplicationPause = false;
  std::map<std::string, int> _concurrentLoops;                               // by ID: those that are heard
  std::map<std::string, std::vector<Ref<AudioSource>>> _pendingLoopSources;  // the others, oldest first
  std::unordered_map<int32_t, RunningRoutine> _activeFades;                  // by the source's InstanceId
};
