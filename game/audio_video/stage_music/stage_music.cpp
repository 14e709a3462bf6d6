#include "game/audio_video/stage_music/stage_music.h"

#include <algorithm>
#include <map>

#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(MusicEntry, "Vantor.VIX.Audio.MusicEntry") {
  type.Field("Name", &MusicEntry::Name);
  type.Field("IntroClip", &MusicEntry::IntroClip);
  type.Field("LoopClip", &MusicEntry::LoopClip);
}
TYPE(StageMusic, "Vantor.VIX.Audio.StageMusic") {
  type.Base<Component>();
  type.Field("MusicEntries", &StageMusic::_musicEntries);
  type.Field("ExitsToLoadingScreen", &StageMusic::_exitsToLoadingScreen);
  type.Field("ToggleSelfAfterLoop", &StageMusic::_toggleSelfAfterLoop);
  type.Field("LoopTimes", &StageMusic::_loopTimes);
  type.Method("PauseMusic", &StageMusic::PauseMusic);
  type.Method("ResumeMusic", &StageMusic::ResumeMusic);
  type.Method("PauseVoiceovers", &StageMusic::PauseVoiceovers);
  type.Method("ResumeVoiceovers", &StageMusic::ResumeVoiceovers);
}
TYPE(StageMusicListener, "Vantor.VIX.Audio.StageMusicListener") {
  type.Base<Component>();
  type.Event("MusicStarted", &StageMusicListener::_musicStarted);
  type.Event("MusicStopped", &StageMusicListener::_musicStopped);
}
TYPE(StageMusicToggle, "Vantor.VIX.Audio.StageMusicToggle") {
  type.Base<Component>();
  type.Field("IgnoreCallsBeforeStart", &StageMusicToggle::_ignoreCallsBeforeStart);
  type.Event("StoppedPlaying", &StageMusicToggle::_stoppedPlaying);
  type.Event("StartedPlaying", &StageMusicToggle::_startedPlaying);
  type.Event("SongSwitched", &StageMusicToggle::_songSwitched);
  type.Event("MusicLoaded", &StageMusicToggle::_musicLoaded);
  type.Method("ToggleStageMusic", &StageMusicToggle::ToggleStageMusic);
  type.Method("StartMusic", &StageMusicToggle::StartMusic);
}

static constexpr float FadeSeconds = 0.5f;
static constexpr const char* MusicGroup = "BackgroundMusic";

// Where each song was left, by its name. It goes on from there, whichever room plays it, until the game ends.
struct SongPlace {
  int Rounds = 0;
  double Time = 0;  // seconds
};
static std::map<std::string, SongPlace> s_places;
static const SessionReset s_placesReset([] { s_places.clear(); });

std::string StageMusic::MusicIndexSaveKey() const {
  if (!_room.empty()) return _room + "_StageMusic";
  Ref<SceneObject> root = OwnObject();
  while (root->Parent()) root = root->Parent();
  return root->Name() + "_StageMusic";
}

void StageMusic::OnWake() {
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().ShouldHandleFocusChange = false;
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShowStarted.Add(this, &StageMusic::OnLoadingScreenShowStarted);
}

void StageMusic::OnStart() { CoreServices::Set<IStageMusicService>(*this); }

// Each room begins with its own song, or with what a finger has left it with.
void StageMusic::Begin(const std::string& room) {
  const auto own = std::ranges::find(_musicEntries, room, &MusicEntry::Name);
  const int count = int(_musicEntries.size());
  if (own != _musicEntries.end() && !room.empty()) {
    _room = room;
    _musicEntryIndex = int(own - _musicEntries.begin());
  }
  const int saved = SaveManager::Instance().Load(MusicIndexSaveKey(), _musicEntryIndex);
  _musicEntryIndex = count > 0 ? (saved % count + count) % count : 0;
  if (count > 0 && _musicEntryIndex != saved) SaveManager::Instance().Save(MusicIndexSaveKey(), _musicEntryIndex);
  TryPlayCurrentMusic();
}

bool StageMusic::TryPlayCurrentMusic() {
  const auto audio = CoreServices::Get<IAudioService>();
  if (!audio || size_t(_musicEntryIndex) >= _musicEntries.size()) return false;
  const MusicEntry& entry = _musicEntries[size_t(_musicEntryIndex)];
  _loopingAudio = audio->PlayLoopingAudio({.LoopClip = entry.LoopClip,
                                           .ID = "StageMusic",
                                           .BeginClip = entry.IntroClip,
                                           .MixerGroup = MusicGroup,
                                           .FadeInDuration = FadeSeconds});
  if (_loopingAudio && _loopingAudio->LoopAudioSource && !entry.IntroClip)
    _loopingAudio->LoopAudioSource->SetTime(s_places[entry.LoopClip->Name()].Time);
  return IsMusicPlaying();
}

void StageMusic::StopMusic() {
  if (const auto playing = std::exchange(_loopingAudio, nullptr)) playing->Stop(FadeSeconds);
}

bool StageMusic::ToggleMusic() {
  _hasBegun = true;
  const bool wasPlaying = IsMusicPlaying();
  bool isPlaying = false;
  if (!_musicEntries.empty()) {
    PlayNext();
    SaveManager::Instance().Save(MusicIndexSaveKey(), _musicEntryIndex);
    isPlaying = IsMusicPlaying();
  }
  if (wasPlaying && !isPlaying) MusicStopped(this);
  if (!wasPlaying && isPlaying) MusicStarted(this);
  return isPlaying;
}

void StageMusic::PlayNext() {
  StopMusic();
  _musicEntryIndex = (_musicEntryIndex + 1) % int(_musicEntries.size());
  if (const auto song = _musicEntries[size_t(_musicEntryIndex)].LoopClip) s_places[song->Name()] = {};
  TryPlayCurrentMusic();
}

void StageMusic::OnUpdate() {
  if (!_hasBegun) {
    const auto regions = CoreServices::Get<StageRegions>();
    const std::string room = regions ? regions->ActiveRoom().Value() : "";
    if (regions && room.empty()) return;  // the view is still on its way there
    _hasBegun = true;
    Begin(room);
  }
  if (!_loopingAudio || !_loopingAudio->LoopAudioSource || !_loopingAudio->LoopAudioSource->IsPlaying()) return;
  const Handle<AudioClip> song = _loopingAudio->LoopAudioClip;
  SongPlace& place = s_places[song->Name()];
  const double time = _loopingAudio->LoopAudioSource->Time();
  if (_toggleSelfAfterLoop && time < place.Time) ++place.Rounds;
  place.Time = time;
  // In time, or the first note would be heard once more.
  if (!_toggleSelfAfterLoop || place.Rounds + (time + FadeSeconds) / song->Length() < _loopTimes) return;
  place = {};
  PlayNextSong();
}

// Silence is for fingers. Nor is this saved: a family's account would take it for a choice.
void StageMusic::PlayNextSong() {
  for (size_t passed = 0; passed < _musicEntries.size(); ++passed) {
    PlayNext();
    if (IsMusicPlaying()) return;
  }
}

void StageMusic::OnLoadingScreenShowStarted() {
  SetEnabled(false);  // the song's place is where the curtain fell
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShowStarted.Remove(this, &StageMusic::OnLoadingScreenShowStarted);
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->FadeOut(MusicGroup, FadeSeconds, false);
}

void StageMusic::OnDestroyed() {
  CoreServices::Remove<IStageMusicService>(*this, false);
  if (!_exitsToLoadingScreen) StopMusic();
}

void StageMusic::PauseMusic() {
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().PauseMusic();
}

void StageMusic::ResumeMusic() {
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().PlayMusic();
}

void StageMusic::PauseVoiceovers() {
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().PauseVOSFX();
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().Pause();
}

void StageMusic::ResumeVoiceovers() {
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().ResumeVOSFX();
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().Resume();
}

void StageMusicListener::OnEnabled() {
  const auto music = CoreServices::Get<IStageMusicService>();
  if (!music) return;
  music->MusicStarted.Add(this, &StageMusicListener::OnMusicStarted);
  music->MusicStopped.Add(this, &StageMusicListener::OnMusicStopped);
}

void StageMusicListener::OnDisabled() {
  const auto music = CoreServices::Get<IStageMusicService>();
  if (!music) return;
  music->MusicStarted.Remove(this, &StageMusicListener::OnMusicStarted);
  music->MusicStopped.Remove(this, &StageMusicListener::OnMusicStopped);
}

void StageMusicToggle::OnStart() {
  _isStarted = true;
  const auto music = CoreServices::Get<IStageMusicService>();
  if (music && music->IsMusicPlaying()) _musicLoaded();
}

void StageMusicToggle::ToggleStageMusic() {
  const auto music = CoreServices::Get<IStageMusicService>();
  if (!music || (_ignoreCallsBeforeStart && !_isStarted)) return;
  const bool wasPlaying = music->IsMusicPlaying(), isPlaying = music->ToggleMusic();
  if (wasPlaying && isPlaying) _songSwitched();
  if (wasPlaying && !isPlaying) _stoppedPlaying();
  if (!wasPlaying && isPlaying) _startedPlaying();
}

void StageMusicToggle::StartMusic() {
  const auto music = CoreServices::Get<IStageMusicService>();
  if (music && !music->IsMusicPlaying()) ToggleStageMusic();
}
