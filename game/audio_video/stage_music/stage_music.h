#pragma once
// StageMusic: the songs of a floor. The room through which the child comes in greets with its own, else with the first,
// or with what a finger has left it with; an entry without a loop is silence. Each song goes on where it was left.
//
//   "StageMusic": { "MusicEntries": [{ "LoopClip": "music/hall/hall" },
//                                    { "Name": "RegionKitchen", "LoopClip": "music/kitchen/kitchen" }, {}] }
//
// Things in the room ask for IStageMusicService: a boombox with a StageMusicToggle, notes with a StageMusicListener.
#include <memory>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/event.h"
#include "scene/component.h"

class AudioClip;
class LoopingAudio;

class IStageMusicService {
 public:
  virtual ~IStageMusicService() = default;
  Event<Ref<IStageMusicService>> MusicStarted, MusicStopped;  // not from one song to the next
  virtual bool IsMusicPlaying() const = 0;
  virtual bool ToggleMusic() = 0;  // to the next song or silence; whether there is music now
};

struct MusicEntry {
  std::string Name;  // the room whose own song it is
  Handle<AudioClip> IntroClip, LoopClip;
};

class StageMusic : public Component, public IStageMusicService {
  DESCRIBED;

 public:
  bool IsMusicPlaying() const override { return bool(_loopingAudio); }
  bool ToggleMusic() override;

  // For data: what belongs to no room, while something else is heard.
  void PauseMusic();
  void ResumeMusic();
  void PauseVoiceovers();
  void ResumeVoiceovers();

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  std::string MusicIndexSaveKey() const;
  void Begin(const std::string& room);
  void PlayNext();      // from its first note
  void PlayNextSong();  // by itself
  bool TryPlayCurrentMusic();
  void StopMusic();
  void OnLoadingScreenShowStarted();

  std::vector<MusicEntry> _musicEntries;
  bool _exitsToLoadingScreen = true;  // whose curtain fades all music
  bool _toggleSelfAfterLoop = false;
  int32_t _loopTimes = 0;  // then it goes on to the next by itself

  std::shared_ptr<LoopingAudio> _loopingAudio;
  int _musicEntryIndex = 0;
  bool _hasBegun = false;
  std::string _room;  // through which the child came, if it has a song of its own
};

// What a thing does while there is music: notes, dancing lights.
class StageMusicListener : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnMusicStarted(Ref<IStageMusicService> music) { _musicStarted(music); }
  void OnMusicStopped(Ref<IStageMusicService> music) { _musicStopped(music); }
  Event<Ref<IStageMusicService>> _musicStarted, _musicStopped;
};

// A thing that changes the room's music.
class StageMusicToggle : public Component {
  DESCRIBED;

 public:
  void ToggleStageMusic();
  void StartMusic();  // if there is none

 protected:
  void OnStart() override;

 private:
  Event<> _stoppedPlaying, _startedPlaying, _songSwitched;
  Event<> _musicLoaded;  // there is music when the thing appears
  bool _ignoreCallsBeforeStart = true;
  bool _isStarted = false;
};
