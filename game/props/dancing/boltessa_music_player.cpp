#include "game/props/dancing/boltessa_music_player.h"

#include "audio/audio_source.h"
#include "authored/authoring.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/composites/state_toggle.h"
#include "game/ui/flow/loading_screens_service.h"
#include "object/error.h"
#include "object/type.h"

TYPE(BoltessaMusicPlayer::Track, "Vantor.VIX.Content.BoltessaDanceActivity.BoltessaMusicPlayer.Track") {
  type.Field("Audio", &BoltessaMusicPlayer::Track::Audio);
  type.Field("SnapshotName", &BoltessaMusicPlayer::Track::SnapshotName);
}
TYPE(BoltessaMusicPlayer, "Vantor.VIX.Content.BoltessaDanceActivity.BoltessaMusicPlayer") {
  type.Base<Component>();
  type.Field("AudioSourceTemplate", &BoltessaMusicPlayer::_audioSourceTemplate);
  type.Field("StateToggle", &BoltessaMusicPlayer::_stateToggle);
  type.Field("MuteSnapshotName", &BoltessaMusicPlayer::_muteSnapshotName);
  type.Field("Tracks", &BoltessaMusicPlayer::_tracks);
  type.Field("Room", &BoltessaMusicPlayer::_room);
  type.Authoring(&BoltessaMusicPlayer::Author);
}

void BoltessaMusicPlayer::Author(Authoring& authoring) {
  authoring.Default(_audioSourceTemplate, GetComponent<AudioSource>());
  authoring.Default(_stateToggle, GetComponent<StateToggle>());
}

void BoltessaMusicPlayer::OnWake() {
  for (Track& track : _tracks)
    if (track.Audio) track.Audio = track.Audio->MakeOwnCopy();
}

void BoltessaMusicPlayer::OnEnabled() {
  if (_stateToggle) _stateToggle->StateChanged.Add(this, &BoltessaMusicPlayer::OnStateChanged);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShowStarted.Add(this, &BoltessaMusicPlayer::OnLoadingScreenShowStarted);
  if (const auto regions = CoreServices::Get<StageRegions>())
    regions->ActiveRoomChanged.Add(this, &BoltessaMusicPlayer::OnRoomChanged);
  for (const Track& track : _tracks)
    if (track.Audio) track.Audio->Play(_audioSourceTemplate);
  Select();  // in the frame of their start, or all would be heard at once
}

void BoltessaMusicPlayer::OnDisabled() {
  if (_stateToggle) _stateToggle->StateChanged.Remove(this, &BoltessaMusicPlayer::OnStateChanged);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShowStarted.Remove(this, &BoltessaMusicPlayer::OnLoadingScreenShowStarted);
  if (const auto regions = CoreServices::Get<StageRegions>())
    regions->ActiveRoomChanged.Remove(this, &BoltessaMusicPlayer::OnRoomChanged);
  SetSnapshot(_muteSnapshotName, 0);
  StopTracks();
}

void BoltessaMusicPlayer::Select(float fadeDuration) {
  SetSnapshot(_muteSnapshotName, fadeDuration);
  const int state = _stateToggle ? _stateToggle->CurrentStateIndex() : -1;
  if (state < 0) return;  // it has not woken yet
  if (state >= TrackCount()) throw RangeError("state", "Music state index out of range of tracks array.");
  if (IsRoomActive()) SetSnapshot(_tracks[size_t(state)].SnapshotName, fadeDuration);
}

// The dance floor is there as soon as the child is next door.
bool BoltessaMusicPlayer::IsRoomActive() const {
  const auto regions = CoreServices::Get<StageRegions>();
  return _room == Tag() || !regions || regions->ActiveRoom() == _room;
}

// Whoever comes in through the map hears the song at once.
void BoltessaMusicPlayer::OnRoomChanged(const Tag& from, const Tag&) {
  constexpr float FadeSeconds = 0.5f;
  Select(from == Tag() ? 0 : FadeSeconds);
}

void BoltessaMusicPlayer::SetSnapshot(const std::string& name, float fadeDuration) {
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->SetSnapshot(name, fadeDuration);
}

void BoltessaMusicPlayer::StopTracks() {
  for (const Track& track : _tracks)
    if (track.Audio) track.Audio->Stop();
}

std::optional<double> BoltessaMusicPlayer::Time() const {
  for (const Track& track : _tracks)
    if (const std::optional<double> time = track.Audio ? track.Audio->Time() : std::nullopt) return time;
  return std::nullopt;
}

void BoltessaMusicPlayer::SetTime(double seconds) {
  for (const Track& track : _tracks)
    if (track.Audio) track.Audio->SetTime(seconds);
}
