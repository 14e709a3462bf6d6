#include "game/audio_video/sounds/audio_player.h"

#include <algorithm>

#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "object/random.h"
#include "object/type.h"

TYPE(AudioPlayer, "Vantor.Audio.AudioPlayer") {
  type.Base<Component>();
  type.Field("AudioAssets", &AudioPlayer::_audioAssets);
  type.Field("AudioSourceTemplate", &AudioPlayer::_audioSourceTemplate);
  type.Field("RandomizeStartingIndex", &AudioPlayer::_randomizeStartingIndex);
  type.Field("IgnorePlayCallsBeforeStart", &AudioPlayer::_ignorePlayCallsBeforeStart);
  type.Field("IgnorePlayCallsWhenAlreadyPlaying", &AudioPlayer::_ignorePlayCallsWhenAlreadyPlaying);
  type.Event("PlaybackEnded", &AudioPlayer::_playbackEnded);
  type.Method("PlayWithIndex", &AudioPlayer::PlayWithIndex);
  type.Method("PlayWithID", &AudioPlayer::PlayWithID);
  type.Method("PlayResource", &AudioPlayer::PlayResource);
  type.Method("PlayRandom", &AudioPlayer::PlayRandom);
  type.Method("PlaySequential", &AudioPlayer::PlaySequential);
  type.Method("Stop", &AudioPlayer::Stop);
  type.Method("StopResource", &AudioPlayer::StopResource);
}

void AudioPlayer::OnWake() {
  if (_randomizeStartingIndex) _lastIndex = Random::Range(0, int(_audioAssets.size()));
}

bool AudioPlayer::MayPlay() const {
  return (_didStart || !_ignorePlayCallsBeforeStart) && !(_isPlaying && _ignorePlayCallsWhenAlreadyPlaying);
}

void AudioPlayer::Initialize() {
  if (std::exchange(_didInitialize, true)) return;
  for (Handle<AudioAsset>& asset : _audioAssets)
    if (asset) asset = asset->MakeOwnCopy();
}

void AudioPlayer::Play(IAudioResource& resource) {
  resource.PlaybackEnded().Add(this, &AudioPlayer::OnPlaybackEnded);
  _isPlaying = true;  // it may end inside the call
  resource.Play(_audioSourceTemplate ? _audioSourceTemplate : HeardAt(OwnObject()));
}

void AudioPlayer::PlayWithIndex(int32_t resourceIndex) {
  if (_audioAssets.empty() || !MayPlay()) return;
  Initialize();
  _lastIndex = std::clamp(resourceIndex, 0, int32_t(_audioAssets.size()) - 1);
  if (const Handle<AudioAsset> asset = _audioAssets[size_t(_lastIndex)]) Play(*asset);
}

void AudioPlayer::PlayWithID(const std::string& id) {
  const auto found = std::ranges::find_if(_audioAssets, [&](const auto& asset) { return asset && asset->ID() == id; });
  if (found != _audioAssets.end()) PlayWithIndex(int32_t(found - _audioAssets.begin()));
}

void AudioPlayer::PlayResource(Ref<IAudioResource> resource) {
  if (!resource || !MayPlay()) return;
  Initialize();
  const auto own = std::ranges::find_if(_audioAssets, [&](const auto& asset) { return asset.Get() == resource.Get(); });
  if (own != _audioAssets.end()) _lastIndex = int(own - _audioAssets.begin());
  Play(*resource);
}

void AudioPlayer::PlayRandom() {
  const int last = _lastIndex;
  PlayWithIndex(Random::Range(0, int(_audioAssets.size())));
  _lastIndex = last;
}

void AudioPlayer::PlaySequential() {
  if (!_audioAssets.empty()) PlayWithIndex((_lastIndex + 1) % int32_t(_audioAssets.size()));
}

void AudioPlayer::OnPlaybackEnded(Ref<IAudioResource> resource) {
  resource->PlaybackEnded().Remove(this, &AudioPlayer::OnPlaybackEnded);
  _isPlaying = false;
  _playbackEnded(resource);
}

void AudioPlayer::Stop() {
  if (_didInitialize)
    for (const Handle<AudioAsset>& asset : _audioAssets) StopResource(asset);
  _isPlaying = false;
}

void AudioPlayer::StopResource(Ref<IAudioResource> resource) {
  _isPlaying = false;
  if (!resource) return;
  resource->PlaybackEnded().Remove(this, &AudioPlayer::OnPlaybackEnded);
  resource->Stop();
}
