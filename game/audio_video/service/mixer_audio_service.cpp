/*
 * Plays sounds and loops on pooled audio sources and sets the mutes and snapshots of its mixers.
 * PlayAudio and PlayLoopingAudio both go through TakeSource, which claims a free source or adds
 * one; OnUpdate then reports ended sounds, drops destroyed sources and brings idle 3D ones home,
 * and OnLateUpdate lifts the claims. The flags of a pool entry decide together whether its source
 * may be lent again. Fades are routines that change a source's volume frame by frame, at most one
 * to a source. Pauses come from groups and from lost focus, and a held sound goes on when neither
 * holds it.
 */
#include "game/audio_video/service/mixer_audio_service.h"

#include <algorithm>

#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "device/app.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/core/time/pause_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(AudioService, "Vantor.Audio.AudioService") { type.Base<Component>(); }

class AudioServiceInitializer : public ScriptableInitializer {
 public:
  void Initialize() override {
    AudioService& service = AudioService::Create(_mixers);
    if (!AudioManager::IsInstanceNull())
      AudioManager::Instance().NarratorAudioSource()->Output = service.GetMixerGroup("VOMaster");
    CoreServices::Set<IAudioService>(service);
    OnSuccess();
  }

 private:
  DESCRIBED;
  std::vector<Handle<AudioMixer>> _mixers;
};
TYPE(AudioServiceInitializer, "Vantor.Audio.AudioServiceInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("Mixers", &AudioServiceInitializer::_mixers);
}

AudioService& AudioService::Create(std::vector<Handle<AudioMixer>> mixers) {
  SceneObject& object = SceneObject::Create("AudioService");
  Scenes::KeepAcrossLoads(object);
  auto& service = object.AddComponent<AudioService>();
  // Set after AddComponent, so OnWake must not rely on them.
  service._mixers = std::move(mixers);
  return service;
}

void AudioService::OnWake() {
  // 2D sources are all components of this one object; 3D ones get an object each, since they move
  // to the thing they sound from.
  _2dAudioParent = SceneObject::Create("2DAudioSources", OwnObject());
  _3dAudioParent = SceneObject::Create("3DAudioSources", OwnObject());
  App::FocusChanged.Add(this, &AudioService::OnFocusChanged);
}

// Skips sources destroyed with their thing. The visitor must not begin sounds, because a growing
// pool would invalidate the iteration.
template <class F>
void AudioService::ForEachSource(F visit) {
  for (Pool* pool : {&_2dAudioSources, &_3dAudioSources})
    for (PooledSource& pooled : *pool)
      if (pooled.Source) visit(pooled);
}

template <class F>
void AudioService::ForEachSourceOf(std::string_view mixerGroup, F visit) {
  const Ref<AudioGroup> group = GetMixerGroup(mixerGroup);
  if (!group) return;
  ForEachSource([&](PooledSource& pooled) {
    if (pooled.Source->Output == group) visit(*pooled.Source);
  });
}

// ---- Sources ----

bool AudioService::IsInUse(const PooledSource& pooled) {
  return pooled.IsHeld || AudioManager::IsAudioSourcePlaying(pooled.Source);
}

// Finds a free source or makes one, then gives it the template's settings, the group and the
// place. The claim covers the time before it plays: a loop with a beginning takes two sources in a
// row before either is started, and must not get the same one twice.
AudioSource& AudioService::TakeSource(std::string_view mixerGroup, const Ref<AudioSource>& settings) {
  const bool is3D = settings && (settings->Settings.Spatialize || settings->Settings.SpatialBlend > 0);
  Pool& pool = is3D ? _3dAudioSources : _2dAudioSources;
  auto taken = std::ranges::find_if(pool, [](const PooledSource& pooled) {
    return pooled.Source && !pooled.IsClaimed && !pooled.IsPreserved && !pooled.AwaitsEnd && !IsInUse(pooled);
  });
  if (taken == pool.end()) {
    SceneObject& object = is3D ? SceneObject::Create("3DAudioSource", _3dAudioParent) : *_2dAudioParent;
    taken = pool.insert(pool.end(), PooledSource{object.AddComponent<AudioSource>()});
  }
  taken->IsClaimed = true;

  AudioSource& source = *taken->Source;
  // A fade left from the last sound would go on changing the volume if the same clip were played
  // again.
  StopFade(source);
  source.Loop = source.Mute = false;
  source.Settings = settings ? settings->Settings : SourceSettings{.PlayOnActivation = false};
  if (const Ref<AudioGroup> group = GetMixerGroup(mixerGroup)) source.Output = group;
  if (is3D) {
    // From here the source moves with the template's object and is destroyed with it; OnUpdate
    // brings it back once it is idle.
    source.OwnObject().SetParent(settings->OwnObject(), Keep::Local);
    source.OwnObject().SetLocalPose({});
  }
  return source;
}

Ref<AudioSource> AudioService::PlayAudio(Handle<AudioClip> clip, std::string_view mixerGroup, Ref<AudioSource> settings,
                                         float fadeInDuration) {
  if (!clip) return {};
  AudioSource& source = TakeSource(mixerGroup, settings);
  source.SetClip(std::move(clip));
  source.Play();
  if (fadeInDuration > 0) FadeFromSilence(source, fadeInDuration, source.Settings.Volume);
  // Keeps the source from being lent again until ReportEnded has told of its end; loops do not set
  // it.
  PooledOf(source).AwaitsEnd = true;
  return source;
}

void AudioService::OnUpdate() {
  // A held source that plays again was started by someone else, so it is no longer this service's
  // to unpause.
  ForEachSource([](PooledSource& pooled) { pooled.IsHeld &= !pooled.Source->IsPlaying(); });
  for (Pool* pool : {&_2dAudioSources, &_3dAudioSources}) {
    // Reported before the erase, or the end of a sound destroyed with its thing would be lost.
    ReportEnded(*pool);
    std::erase_if(*pool, [](const PooledSource& pooled) { return !pooled.Source; });
  }
  for (const PooledSource& pooled : _3dAudioSources) {
    SceneObject& object = pooled.Source->OwnObject();
    if (pooled.IsPreserved || object.Parent() == _3dAudioParent || IsInUse(pooled)) continue;
    // Clearing the clip is what tells a LoopingAudio that it has lost its source.
    pooled.Source->SetClip(nullptr);
    object.SetParent(_3dAudioParent, Keep::Local);
  }
  FollowMutes();
}

void AudioService::OnLateUpdate() {
  ForEachSource([](PooledSource& pooled) { pooled.IsClaimed = false; });
}

// Whoever is told may begin new sounds, so the pool may grow; or throw: then the others are told in the next frame.
void AudioService::ReportEnded(Pool& pool) {
  // The count is fixed first and entries are reached by index, since a handler's PlayAudio may
  // reallocate the pool; entries it appends here are not visited in this pass.
  for (size_t i = 0, count = pool.size(); i < count; ++i) {
    if (!pool[i].AwaitsEnd || (pool[i].Source && IsInUse(pool[i]))) continue;
    pool[i].AwaitsEnd = false;
    const Ref<AudioSource> source = pool[i].Source;
    PlaybackEnded(this, source);
  }
}

// ---- Loops ----

std::shared_ptr<LoopingAudio> AudioService::PlayLoopingAudio(const LoopSettings& loop) {
  if (!loop.LoopClip) return nullptr;
  const Ref<AudioSource> loopSource = TakeSource(loop.MixerGroup, loop.Template);
  const Ref<AudioSource> beginSource =
      loop.BeginClip ? Ref<AudioSource>(TakeSource(loop.MixerGroup, loop.Template)) : Ref<AudioSource>();
  const auto playing =
      std::make_shared<LoopingAudio>(loop.ID, beginSource, loopSource, loop.BeginClip, loop.LoopClip, loop.EndClip);
  playing->Play(loop.FadeInDuration);
  // Limited after Play, so a waiting loop runs muted and comes in midway when its turn arrives.
  if (loop.MaxConcurrent > 0) Limit(*playing, loop.MaxConcurrent);
  return playing;
}

AudioService::PooledSource& AudioService::PooledOf(const AudioSource& source) {
  for (Pool* pool : {&_2dAudioSources, &_3dAudioSources})
    for (PooledSource& pooled : *pool)
      if (pooled.Source.Get() == &source) return pooled;
  throw ArgumentError("source", "It is not one of the service's");
}

// Counts the heard loops of an ID and mutes the rest. With a limit of 2, four loops leave the
// count at 2 and put the third and fourth in the queue. Preserved sources are neither lent nor
// taken home, even while their thing is switched off.
void AudioService::Limit(LoopingAudio& loop, int maxConcurrent) {
  const Ref<AudioSource> source = loop.LoopAudioSource;
  PooledOf(*source).IsPreserved = true;
  int& count = _concurrentLoops[loop.ID];
  if (count == maxConcurrent) {
    source->Mute = true;
    _pendingLoopSources[loop.ID].push_back(source);
  } else {
    ++count;
  }
  loop.Stopped.Add(this, &AudioService::OnLimitedLoopStopped);
}

void AudioService::OnLimitedLoopStopped(Ref<LoopingAudio> loop) {
  const Ref<AudioSource> source = loop->LoopAudioSource;
  if (source) PooledOf(*source).IsPreserved = false;  // one that was not heard stays so while it fades
  const auto count = _concurrentLoops.find(loop->ID);
  if (count == _concurrentLoops.end()) return;
  const auto pending = _pendingLoopSources.find(loop->ID);
  // Nobody waits, so the count really falls; at 0 its entry goes, and the next loop with that ID
  // starts afresh.
  if (pending == _pendingLoopSources.end()) {
    if (--count->second == 0) _concurrentLoops.erase(count);
    return;
  }
  std::vector<Ref<AudioSource>>& waiting = pending->second;
  // With two heard and the third and fourth waiting, stopping the fourth just takes it from the
  // queue, while stopping the first unmutes the third in its place. The count stays 2 in both
  // cases.
  const auto own = std::ranges::find(waiting, source);
  if (own == waiting.end() && waiting.front()) waiting.front()->Mute = false;
  waiting.erase(own == waiting.end() ? waiting.begin() : own);
  if (waiting.empty()) _pendingLoopSources.erase(pending);
}

// ---- Fades ----

void AudioService::FadeIn(Ref<AudioSource> audioSource, float duration) {
  if (!audioSource || !audioSource->Clip()) return;
  if (!audioSource->IsPlaying()) audioSource->Play();
  StartFade(*audioSource, 1, duration);
}

void AudioService::FadeFromSilence(AudioSource& audioSource, float duration, float volume) {
  audioSource.Settings.Volume = 0;
  StartFade(audioSource, volume, duration);
}

void AudioService::FadeOut(Ref<AudioSource> audioSource, float duration, bool preserveCurrentVolume) {
  if (!audioSource || !audioSource->Clip()) return;
  // A source caught in a fade keeps its present volume: at 0.5 on its way in, it goes down from
  // 0.5 and does not jump to 1.
  const bool isFading = StopFade(*audioSource);
  if (!preserveCurrentVolume && !isFading) audioSource->Settings.Volume = 1;
  StartFade(*audioSource, 0, duration);
}

void AudioService::FadeIn(std::string_view mixerGroupName, float duration) {
  ForEachSourceOf(mixerGroupName, [&](AudioSource& source) { FadeIn(source, duration); });
}

void AudioService::FadeOut(std::string_view mixerGroupName, float duration, bool preserveCurrentVolume) {
  ForEachSourceOf(mixerGroupName, [&](AudioSource& source) {
    if (source.IsPlaying()) FadeOut(source, duration, preserveCurrentVolume);
  });
}

void AudioService::StartFade(AudioSource& source, float volume, float duration) {
  StopFade(source);
  const RunningRoutine fade = StartRoutine(Fade(source, volume, duration));
  if (fade) _activeFades[source.InstanceId()] = fade;
}

bool AudioService::StopFade(const AudioSource& source) {
  const auto running = _activeFades.find(source.InstanceId());
  if (running == _activeFades.end()) return false;
  running->second.Stop();
  _activeFades.erase(running);
  return true;
}

Routine AudioService::Fade(Ref<AudioSource> source, float volume, float duration) {
  // Kept now, because the source may be gone when the entry is erased.
  const int32_t id = source.InstanceId();
  const Handle<AudioClip> clip = source->Clip();  // with another one it is another sound
  // From 0 to 1 in 0.5 s the rate is 2 a second, so 15 frames of 1/60 s reach 0.5. The lower bound
  // avoids dividing by 0 for an instant fade, and the clamp below lands exactly on the target,
  // which the loop's comparison needs.
  const float rate = (volume - source->Settings.Volume) / std::max(duration, 1e-4f);
  while (source && source->Clip() == clip && source->Settings.Volume != volume) {
    co_await NextFrame();
    if (!source || source->Clip() != clip) break;
    const float next = source->Settings.Volume + rate * Time::Delta();
    source->Settings.Volume = rate > 0 ? std::min(next, volume) : std::max(next, volume);
  }
  _activeFades.erase(id);
  if (volume == 0 && source && source->Clip() == clip) source->Stop();
}

// ---- Pauses ----

void AudioService::Hold(PooledSource& pooled) {
  if (!pooled.Source->IsPlaying()) return;
  pooled.Source->Pause();
  pooled.IsHeld = true;
}

// All that nothing holds any more.
void AudioService::LetGoOn() {
  if (_isHandlingApplicationPause) return;
  ForEachSource([&](PooledSource& pooled) {
    const Ref<AudioGroup> output = pooled.Source->Output;
    // A pause of a group above the output holds it too, whichever group was resumed.
    const bool isPaused = output && std::ranges::any_of(_pausedMixers, [&](const Ref<AudioGroup>& paused) {
                            return paused && paused->Contains(*output);
                          });
    if (!pooled.IsHeld || isPaused) return;
    pooled.IsHeld = false;
    pooled.Source->Unpause();
  });
}

void AudioService::Pause(std::string_view mixerGroupName) {
  const Ref<AudioGroup> group = GetMixerGroup(mixerGroupName);
  // Pauses of one group are not counted: asked for twice, it goes on after a single Resume.
  if (!group || std::ranges::find(_pausedMixers, group) != _pausedMixers.end()) return;
  _pausedMixers.push_back(group);
  ForEachSource([&](PooledSource& pooled) {
    if (pooled.Source->Output && group->Contains(*pooled.Source->Output)) Hold(pooled);
  });
}

void AudioService::Resume(std::string_view mixerGroupName) {
  const Ref<AudioGroup> group = GetMixerGroup(mixerGroupName);
  if (group && std::erase(_pausedMixers, group)) LetGoOn();
}

void AudioService::OnFocusChanged(bool hasFocus) {
  if (!AudioManager::IsInstanceNull() && !AudioManager::Instance().ShouldHandleFocusChange) return;
  if (!hasFocus && !PauseManager::Instance().IsPaused()) {
    _isHandlingApplicationPause = true;
    ForEachSource(&Hold);
  } else if (hasFocus && _isHandlingApplicationPause) {
    // Cleared first, as LetGoOn does nothing while it is set.
    _isHandlingApplicationPause = false;
    LetGoOn();
  }
}

// ---- The mixer ----

Ref<AudioGroup> AudioService::GetMixerGroup(std::string_view groupName) const {
  for (const Handle<AudioMixer>& mixer : _mixers)
    if (const Ref<AudioGroup> group = mixer ? mixer->FindGroup(groupName) : nullptr) return group;
  return {};
}

void AudioService::SetSnapshot(std::string_view snapshotName, float duration) {
  const auto mixer =
      std::ranges::find_if(_mixers, [&](const auto& one) { return one && one->HasSnapshot(snapshotName); });
  if (mixer != _mixers.end()) (*mixer)->TransitionTo(snapshotName, duration);
}

// Runs each frame, so a changed setting takes effect without being announced. Mixers that have an
// output set are skipped.
void AudioService::FollowMutes() {
  if (AudioManager::IsInstanceNull()) return;
  const AudioManager& manager = AudioManager::Instance();
  const auto volume = [](bool isHeard) { return isHeard ? 0.0f : -80.0f; };
  for (const Handle<AudioMixer>& mixer : _mixers) {
    if (!mixer || mixer->Output()) continue;
    mixer->SetParameter("SFXVolume", volume(!manager.IsSFXMuted()));
    mixer->SetParameter("MusicVolume", volume(!manager.IsMusicMuted()));
    mixer->SetParameter("VOVolume", volume(manager.IsVOEnabled()));
  }
}
