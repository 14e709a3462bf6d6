#pragma once
// AudioManager: sounds that belong to no place in a room: music, buttons, voices and films.
//
//   AudioManager& audio = AudioManager::Instance();
//   audio.PlayUISFX(tap);
//   audio.PlayMusic("house/house");                       // fades over from what plays
//   audio.PlayLoopingSFX("Rain", {.LoopClip = rain});     // until StopLoopingSFX("Rain")
//
// A sound without a clip is not played. What grown-ups have muted goes on, unheard.
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "game/audio_video/manager/addressed_audio_clip.h"
#include "game/audio_video/manager/checked_value.h"
#include "game/audio_video/manager/looping_sfx.h"
#include "game/core/services/singleton.h"
#include "game/core/time/pause_manager.h"

struct MusicStart {
  bool CrossFade = true;  // else it replaces what plays
  std::optional<float> Volume;
  bool PlayOneShot = false;  // once, even where music loops
  int64_t Sample = 0;
};

struct LoopingSFXStart {
  Handle<AudioClip> LoopClip;
  Handle<AudioClip> BeginClip, EndClip;  // once before and after it; one that fades in has neither
  float Volume = 1;
  bool FadeIn = true;
};

class AudioManager : public SingletonComponent<AudioManager> {
  DESCRIBED;

 public:
  static inline Event<> PostAwake, PreDestroy, PostDestroy;  // of the one that is heard

  // ---- Music: two sources, so that one song can fade into the next ----
  void PlayMusic(const Handle<AudioClip>& clip, const MusicStart& start = {});
  void PlayMusic(std::string_view path, const MusicStart& start = {});
  void PlayMusicAtTime(std::string_view path, float seconds);
  void PlayMusicInSync(const Handle<AudioClip>& clip, bool crossFade);  // at the place where the present song is
  void PlayMusic();                                                     // goes on after a pause
  void PauseMusic();
  void StopMusic(bool fadeOut = true);
  void SetMusicAsLooping(bool loop);
  void SetMusicVolume(float volume);  // of what plays now
  void FadeMusicVolume(float initialVolume, float fadeVolume);
  void EnableMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ);
  void DisableMusicLowPassFilter();

  bool IsPlayingMusic() const;
  Ref<AudioSource> PlayingMusicAudioSource() const;
  Handle<AudioClip> PlayingMusicClip() const { return PlayingMusicAudioSource()->Clip(); }
  std::string PlayingMusicClipName() const;  // empty without one

  // Songs by name, which go on if they play already. Data that has numbers as text may hand them on so.
  void PlayBackgroundMusic(std::string_view name, std::optional<float> volume = {}, float percent = 0);
  void PlayBackgroundMusic(std::string_view name, std::string_view percentText);
  void ResetBackgroundMusic(std::string_view name);
  void PlayTwoBackgroundMusic(std::string once, std::string loop, std::optional<float> onceVolume = {},
                              std::optional<float> loopVolume = {});
  void PlayTwoBackgroundMusic(std::string once, std::string loop, std::string_view onceVolumeText,
                              std::string_view loopVolumeText);
  // Shares of the usual volume; an empty text is all of it.
  void PlayTwoBackgroundMusicPercentAdjust(std::string once, std::string loop, std::string_view oncePercentText,
                                           std::string_view loopPercentText);
  void PlayBackgroundMusicOnce(std::string_view name);
  static float ParseFloat(std::string_view text);  // throws a FormatError

  // ---- Music of a screen, which loops beside the other ----
  void PlayUIMusic(const Handle<AudioClip>& clip, bool fadeIn = true);
  void PlayUIMusic(std::string_view path, bool fadeIn = true);
  void PlayUIMusic();  // goes on after a pause
  void PauseUIMusic();
  void StopUIMusic(bool fadeOut = true);
  void SetUIMusicVolume(float volume);
  void EnableUIMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ);
  void DisableUIMusicLowPassFilter();

  // ---- Effects: on ten sources in turn. With all of them busy, the sound that began first is cut off ----
  void PlaySFX(const Handle<AudioClip>& clip, float delay = 0, std::optional<float> volume = {});
  void PlaySFX(std::string_view path, bool localized = false, float delay = 0, float volume = 1);
  void PlayRandomSFX(const std::vector<Handle<AudioClip>>& clips);
  void PlayRandomSFX(const std::vector<std::string>& paths, bool localized, float delay);
  void PlaySFXWithMusicDucking(const Handle<AudioClip>& clip, float duckedVolume, float volumeChangePerSecond);
  void DuckMusic(float duckedVolume, float duckingInterval, float volumeChangePerSecond);
  void CancelMusicDucking();
  bool IsSFXPlaying(const Handle<AudioClip>& clip) const;
  void StopSFX(const Handle<AudioClip>& clip);
  void StopSFX();
  void PauseSFX();  // refuses new ones too
  void ResumeSFX();
  void PauseAllSFX(bool isPaused);                    // buttons and voices, too
  Ref<AudioSource> GetCurrentSFXAudioSource() const;  // of the latest one; none before the first

  // ---- Buttons: one source. One-shots overlap; else the sound replaces what it plays ----
  void PlayUISFX(const Handle<AudioClip>& clip, bool playOneShot = true);
  void PlayUISFX(std::string_view path);
  void PauseUISFX();
  void ResumeUISFX();
  void StopUISFX();
  bool IsUISFXPlaying() const { return _uisfxAudioSource->IsPlaying(); }

  // ---- Voices: one source ----
  void PlayVOSFX(const Handle<AudioClip>& clip, float percentVolumeAdjustment = 1);
  void PlayVOSFX(std::string_view path);
  void StopVOSFX();
  void PauseVOSFX();
  void ResumeVOSFX();
  bool IsVOSFXPlaying() const { return _vosfxAudioSource->IsPlaying(); }
  bool UseLocalizedVO = true;           // in the language that is spoken, if there is one
  bool UseAddressedVO = false;          // by key, and only as long as they are heard
  std::function<void()> VOSFXComplete;  // whatever ended it

  // ---- Loops, each known by a tag ----
  void PlayLoopingSFX(const std::string& tag, const LoopingSFXStart& start);
  void StopLoopingSFX(const std::string& tag, bool fadeOut = true);
  void PauseLoopingSFX(const std::string& tag);
  void ResumeLoopingSFX(const std::string& tag);
  void RemoveLoopingSFX(const std::string& tag);  // at once
  bool IsLoopingSFXPlaying(const std::string& tag) const { return _loopingSFXs.contains(tag); }
  void StopAllLoopingSFX();
  void PauseAllLoopingSFX();
  void ResumeAllLoopingSFX();

  // ---- The sound of films: one source ----
  void PlayVideoSource(const Handle<AudioClip>& clip, bool looping);
  void StopVideoSource() { _videoAudioSource->Stop(); }
  void PauseVideoSource() { _videoAudioSource->Pause(); }
  void ResumeVideoSource() { _videoAudioSource->Unpause(); }

  // ---- All of it ----
  void StopAllAudio();
  void PauseAll();
  void ResumeAll();
  void ResetVolume();                   // of all sources, to the volumes below
  bool ShouldHandleFocusChange = true;  // whether a window that another one covers holds its sounds
  Event<bool> ApplicationFocusChanged;

  CheckedValue MusicVolume{CheckedValue::Share}, SFXVolume{CheckedValue::Share};
  CheckedValue VOSFXVolume{CheckedValue::NearestShare};
  float UIMusicVolume = 1, BackgroundMusicVolume = 1;  // 0 to 1
  CheckedValue FadeTime{CheckedValue::Positive};       // seconds; running fades follow
  void ResetFadeTime() { FadeTime = 1; }

  // ---- What grown-ups have switched off ----
  bool IsMusicMuted() const { return _isMusicMuted; }
  bool IsSFXMuted() const { return _isSFXMuted; }
  bool IsVOEnabled() const { return _isVOEnabled; }
  void MuteMusic(bool isMuted);
  void MuteSFX(bool isMuted);
  void EnableVO(bool isEnabled);
  Event<bool> OnMusicStatusChanged, OnSFXStatusChanged;

  // ---- Sources that others play on: the narrator, and all films ----
  Ref<AudioSource> NarratorAudioSource() const { return _narratorAudioSource; }
  Ref<AudioSource> VideoAudioSource() const { return _videoAudioSource; }

  static bool IsAudioSourcePlaying(const Ref<AudioSource>& audioSource);  // or is paused

 protected:
  void Initialize() override;
  void OnDestroyed() override;

 private:
  struct AudioFade {
    Ref<AudioSource> Source;
    float InitialVolume = 0, EndVolume = 0;
    enum { PlaysOn, PlaysOnce, StopsAtEnd } Kind = PlaysOn;
  };
  struct FadeSlot {  // one fade at a time
    AudioFade Fade;
    RunningRoutine Running;
    bool Holds(const Ref<AudioSource>& source) const { return Running && Fade.Source == source; }
  };
  struct LoopRoutine {
    StoppableRoutine Running;
    bool IsFadingOut = false;
  };

  AudioSource& AddSource(SceneObject& object, float volume, bool loop = false);
  void OnFocusChanged(bool hasFocus);
  void StartFade(FadeSlot& slot, const AudioFade& fade);
  Routine Fade(AudioFade fade);

  void SwitchMusic(const Handle<AudioClip>& clip, const MusicStart& start, float volume);
  void StopMusicFades();
  void FadeOutMusic(Ref<AudioSource> source);
  bool HoldsMusic(std::string_view name) const;
  Routine PlayTwoParts(std::string once, std::string loop, float onceVolume, float loopVolume);
  Routine Duck(float initialVolume, float transitionTime, float duckedTime, float duckedVolume);

  AudioSource& NextSFXSource();
  void PlaySFXOnAudioSource(const Handle<AudioClip>& clip, float volume);
  Routine PlaySFXWithDelay(Handle<AudioClip> clip, float delay, float volume);
  Routine AwaitVOSFX();

  void StartLoop(const std::string& tag, bool fadeIn, float volume);
  void StartLoopRoutine(const std::string& tag, Routine routine, bool isFadingOut);
  Routine RemoveLoopAfter(std::string tag, Routine ending);
  Routine AwaitSilence(std::string tag);

  Ref<AudioSource> _music[2], _uiMusic;
  FadeSlot _musicFadeIn, _musicFadeOut, _uiMusicFade;
  RunningRoutine _twoParts, _ducking;
  float _volumeBeforeDucking = 0;

  static constexpr int s_maxSFXAudioSource = 10;
  std::vector<Ref<AudioSource>> _sfxAudioSourceList;
  int _currentSFXAudioSource = -1;
  RunningRoutine _delayedSFX;
  Ref<AudioSource> _uisfxAudioSource, _vosfxAudioSource, _narratorAudioSource, _videoAudioSource;
  std::unique_ptr<AddressedAudioClip> _addressedVOSFX;
  RunningRoutine _vosfxUpdate;

  std::map<std::string, LoopingSFX> _loopingSFXs;
  std::map<std::string, LoopRoutine> _loopRoutines;

  bool _isMusicMuted = false, _isSFXMuted = false, _isVOEnabled = true;
  bool _isMusicPaused = false, _isPausedSFX = false, _isPausedVOSFX = false, _isPausedLoopingSFX = false;
  bool _isHandlingApplicationPause = false, _isHeard = false;
};
