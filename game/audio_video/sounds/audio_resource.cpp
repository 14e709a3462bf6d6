#include "game/audio_video/sounds/audio_resource.h"

#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/core/services/core_services.h"
#include "object/random.h"
#include "object/type.h"

TYPE(AudioResource, "Vantor.Audio.AudioResource") {
  type.Field("MixerGroupID", &AudioResource::_mixerGroupID);
  type.Field("Clip", &AudioResource::_clip);
  type.Field("LoopBeginClip", &AudioResource::_loopBeginClip);
  type.Field("LoopEndClip", &AudioResource::_loopEndClip);
  type.Field("IsLooping", &AudioResource::_isLooping);
  type.Field("MaxConcurrentCount", &AudioResource::_maxConcurrentCount);
  type.Field("FadeInDuration", &AudioResource::_fadeInDuration).NonNegative();
  type.Field("FadeOutDuration", &AudioResource::_fadeOutDuration).NonNegative();
}
TYPE(SelectionType, "Vantor.Audio.SelectionType") {
  type.Member("Sequential", SelectionType::Sequential);
  type.Member("Shuffle", SelectionType::Shuffle);
  type.Member("Random", SelectionType::Random);
}
TYPE(AudioCollectionResource, "Vantor.Audio.AudioCollectionResource") {
  type.Field("SelectionType", &AudioCollectionResource::_selectionType);
  type.Field("Resources", &AudioCollectionResource::_resources);
  type.Field("RandomizeSequenceIndex", &AudioCollectionResource::_randomizeSequenceIndex);
}
TYPE(AudioAsset, "Vantor.Audio.AudioAsset") { type.Base<Asset>(); }
TYPE(AudioResourceAsset, "Vantor.Audio.AudioResourceAsset") {
  type.Base<AudioAsset>();
  type.Field("Resource", &AudioResourceAsset::_resource);
}
TYPE(AudioCollectionAsset, "Vantor.Audio.AudioCollectionAsset") {
  type.Base<AudioAsset>();
  type.Field("Resource", &AudioCollectionAsset::_resource);
}

void AudioResource::Play(Ref<AudioSource> settings) {
  const Ref<IAudioService> service = CoreServices::Get<IAudioService>();
  if (!service || !_clip) return _playbackEnded(this);
  if (!_isLooping) {
    service->PlaybackEnded.Add(this, &AudioResource::OnPlaybackEnded);
    _awaitsEnd = true;
    _currentAudioSource = service->PlayAudio(_clip, _mixerGroupID, settings, _fadeInDuration);
    return;
  }
  if (_currentLoopingAudio) {
    if (_currentLoopingAudio->HasItsSource()) return _currentLoopingAudio->Play(_fadeInDuration);
    _currentLoopingAudio->Stop(0);  // it no longer counts among those that are heard at once
  }
  _currentLoopingAudio = service->PlayLoopingAudio({.LoopClip = _clip,
                                                    .ID = _id,
                                                    .BeginClip = _loopBeginClip,
                                                    .EndClip = _loopEndClip,
                                                    .MixerGroup = _mixerGroupID,
                                                    .Template = settings,
                                                    .FadeInDuration = _fadeInDuration,
                                                    .MaxConcurrent = _maxConcurrentCount});
}

// A source that went with its thing reads as empty: then this one's has ended too. Whoever heard of this end before may
// have stopped this sound.
void AudioResource::OnPlaybackEnded(Ref<IAudioService> service, Ref<AudioSource> source) {
  if (!_awaitsEnd || (_currentAudioSource && source != _currentAudioSource)) return;
  service->PlaybackEnded.Remove(this, &AudioResource::OnPlaybackEnded);
  _awaitsEnd = false;
  _currentAudioSource = nullptr;
  _playbackEnded(this);
}

void AudioResource::Stop() {
  if (const auto loop = std::exchange(_currentLoopingAudio, nullptr)) loop->Stop(_fadeOutDuration);
  const Ref<AudioSource> source = std::exchange(_currentAudioSource, nullptr);
  _awaitsEnd = false;
  const Ref<IAudioService> service = CoreServices::Get<IAudioService>();
  if (!service) return;
  service->PlaybackEnded.Remove(this, &AudioResource::OnPlaybackEnded);
  if (!source) return;
  if (_fadeOutDuration > 0) return service->FadeOut(source, _fadeOutDuration, false);
  source->Stop();
}

std::optional<double> AudioResource::Time() const {
  const bool isHeard = _currentLoopingAudio && _currentLoopingAudio->HasItsSource();
  return isHeard ? std::optional(_currentLoopingAudio->LoopAudioSource->Time()) : std::nullopt;
}

void AudioResource::SetTime(double seconds) {
  if (Time()) _currentLoopingAudio->LoopAudioSource->SetTime(seconds);
}

void AudioCollectionResource::Play(Ref<AudioSource> settings) {
  const Handle<AudioAsset> picked = _resources.empty() ? nullptr : Pick();
  if (!picked) return;
  picked->PlaybackEnded().Add(this, &AudioCollectionResource::OnPlaybackEnded);
  picked->Play(settings);
}

Handle<AudioAsset> AudioCollectionResource::Pick() {
  const int count = int(_resources.size());
  if (std::exchange(_randomizeSequenceIndex, false)) _currentSelection = Random::Range(0, count);
  switch (_selectionType) {
    case SelectionType::Random: return _resources[size_t(Random::Range(0, count))];
    case SelectionType::Shuffle:
      if (_shuffleBag.Source.empty()) _shuffleBag = ShuffleBag(_resources);
      return _shuffleBag.GetNext();
    case SelectionType::Sequential: break;
  }
  return _resources[size_t(std::exchange(_currentSelection, (_currentSelection + 1) % count))];
}

void AudioCollectionResource::OnPlaybackEnded(Ref<IAudioResource> resource) {
  resource->PlaybackEnded().Remove(this, &AudioCollectionResource::OnPlaybackEnded);
  _playbackEnded(resource);
}

void AudioCollectionResource::Stop() {
  for (const Handle<AudioAsset>& resource : _resources)
    if (resource) resource->Stop();
}

void AudioCollectionResource::OwnResources() {
  for (Handle<AudioAsset>& resource : _resources)
    if (resource) resource = resource->MakeOwnCopy();
}

Handle<AudioAsset> AudioCollectionAsset::MakeOwnCopy() const {
  const Handle<AudioCollectionAsset> copy = CopyAsset(*this);
  copy->_resource.OwnResources();
  return copy;
}
