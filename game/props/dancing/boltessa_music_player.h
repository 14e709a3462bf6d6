#pragma once
// BoltessaMusicPlayer: the songs of a dance floor. All run side by side from the start, and a StateToggle says which
// one is heard: a switch never begins anything anew.
//
//   "BoltessaMusicPlayer": { "StateToggle": "Note/StateToggle", "Room": "RegionCorridor_DormRoom", "Tracks": [
//     { "SnapshotName": "BoltessaMute" },                                              // off: the room's own music
//     { "Audio": "music/dance/glitter_ball_track", "SnapshotName": "GlitterBall" }] }  // the mixer has a group for it
#include <optional>
#include <string>
#include <vector>

#include "game/audio_video/sounds/audio_asset.h"
#include "game/scene/tags/tag.h"
#include "scene/component.h"

class Authoring;
class ILoadingScreen;
class StateToggle;
class ToggleState;

class BoltessaMusicPlayer : public Component {
  DESCRIBED;

 public:
  struct Track {
    Handle<AudioAsset> Audio;
    std::string SnapshotName;
  };

  int TrackCount() const { return int(_tracks.size()); }
  std::optional<double> Time() const;  // seconds since the songs' first beat; none: there is no sound
  void SetTime(double seconds);

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override { Select(); }
  void OnDisabled() override;

 private:
  void Select(float fadeDuration = 0);
  bool IsRoomActive() const;
  void SetSnapshot(const std::string& name, float fadeDuration);
  void StopTracks();
  void OnStateChanged(Ref<ToggleState>) { Select(); }
  void OnRoomChanged(const Tag& from, const Tag& to);
  void OnLoadingScreenShowStarted(Ref<ILoadingScreen>) { StopTracks(); }
  void Author(Authoring& authoring);

  Ref<AudioSource> _audioSourceTemplate;
  Ref<StateToggle> _stateToggle;
  std::string _muteSnapshotName = "BoltessaMute";
  std::vector<Track> _tracks;  // in the order of the toggle's states
  Tag _room;                   // where they are heard; without a name: everywhere
};
