// SoundSample: asks the AudioManager for what no wire reaches. Each tap leads to the next step; the lamp goes on when
// something is heard.
//
//   "SoundSample": { "Songs": ["music/intro/last_note", "music/cafe/cafe"] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "SoundSample.PlaySongs" },
//            { "on": "SoundSample.Heard", "call": "Dark/SceneObject.SetActive", "with": false }]
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/manager/location_audio_data.h"
#include "object/type.h"

class SoundSample : public Component {
  DESCRIBED;

 public:
  void PlaySongs() {
    AudioManager& audio = Audio();
    switch (_step++ % 4) {
      case 0: audio.PlayTwoBackgroundMusicPercentAdjust(_songs[0], _songs[1], "0.5", ""); break;
      case 1: audio.PlayTwoBackgroundMusic(_songs[0], _songs[1], "0.9", "0.3"); break;
      case 2: audio.PlayBackgroundMusic(_songs[1], "0.5"); break;
      case 3: audio.StopMusic();
    }
    Tell(audio.IsPlayingMusic());
  }

  void PlayPlace() {
    AudioManager& audio = Audio();
    if (_step++ % 2 == 1) return Silence();
    audio.PlayMusic(_place->GameMusicLoop(), {.Volume = _place->GameMusicVolume()});
    audio.PlayLoopingSFX("Place", {.LoopClip = _place->AmbienceLoop(),
                                   .BeginClip = _place->AmbienceIntro(),
                                   .EndClip = _place->AmbienceEnd(),
                                   .FadeIn = false});
    Tell(audio.PlayingMusicClip() == _place->GameMusicLoop());
  }

  void PlayVoice() {
    AudioManager& audio = Audio();
    const bool wasAddressed = std::exchange(audio.UseAddressedVO, true);
    audio.PlayVOSFX(_voice);
    audio.UseAddressedVO = wasAddressed;
    Tell(audio.IsVOSFXPlaying());
  }
  void Hold(bool isHeld) { Audio().PauseAllSFX(isHeld); }

  void PlayFilmSound() {
    AudioManager& audio = Audio();
    switch (_step++ % 4) {
      case 0: audio.PlayVideoSource(_filmSound, true); break;
      case 1: audio.PauseVideoSource(); break;
      case 2: audio.ResumeVideoSource(); break;
      case 3: audio.StopVideoSource();
    }
    Tell(audio.VideoAudioSource()->IsPlaying());
  }

 protected:
  void OnDisabled() override {
    if (_step > 0 && !AudioManager::IsInstanceNull()) Silence();
  }

 private:
  static AudioManager& Audio() { return AudioManager::Instance(); }
  void Tell(bool isHeard) {
    if (isHeard) _heard();
  }
  void Silence() {
    Audio().StopMusic();
    Audio().StopLoopingSFX("Place", false);
    Audio().StopVideoSource();
  }

  std::vector<std::string> _songs;  // one that is played once, and one that goes on
  Handle<LocationAudioData> _place;
  std::string _voice;
  Handle<AudioClip> _filmSound;
  Event<> _heard;
  int _step = 0;
};

TYPE(SoundSample, "Vantor.Workbench.SoundSample") {
  type.Base<Component>();
  type.Field("Songs", &SoundSample::_songs);
  type.Field("Place", &SoundSample::_place);
  type.Field("Voice", &SoundSample::_voice);
  type.Field("FilmSound", &SoundSample::_filmSound);
  type.Event("Heard", &SoundSample::_heard);
  type.Method("PlaySongs", &SoundSample::PlaySongs);
  type.Method("PlayPlace", &SoundSample::PlayPlace);
  type.Method("PlayVoice", &SoundSample::PlayVoice);
  type.Method("Hold", &SoundSample::Hold);
  type.Method("PlayFilmSound", &SoundSample::PlayFilmSound);
}
