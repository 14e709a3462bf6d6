#include "game/props/dancing/boltessa_music_player.h"

#include "audio/audio_source.h"
#include "authored/authoring.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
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
  for (const Track& track : _tracks)
    if (track.Audio) track.Audio->Play(_audioSourceTemplate);
  Select();  // in the frame of their start, or all would be heard at once
}

void BoltessaMusicPlayer::OnDisabled() {
  if (_stateToggle) _stateToggle->StateChanged.Remove(this, &BoltessaMusicPlayer::OnStateChanged);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShowStarted.Remove(this, &BoltessaMusicPlayer::OnLoadingScreenShowStarted);
  SetSnapshot(_muteSnapshotName);
  StopTracks();
}

void BoltessaMusicPlayer::Select() {
  SetSnapshot(_muteSnapshotName);
  const int state = _stateToggle ? _stateToggle->CurrentStateIndex() : -1;
  if (state < 0) return;  // it has not woken yet
  if (state >= TrackCount()) throw RangeError("state", "Music state index out of range of tracks array.");
  SetSnapshot(_tracks[size_t(state)].SnapshotName);
}

void BoltessaMusicPlayer::SetSnapshot(const std::string& name) {
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->SetSnapshot(name, 0);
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
