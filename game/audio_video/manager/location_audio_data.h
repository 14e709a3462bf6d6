#pragma once
// LocationAudioData: what is heard in a place: its song, and what sounds around it.
//
//   { "type": "LocationAudioData", "GameMusicLoop": "music/cafe/cafe", "GameMusicVolume": 0.6,
//     "AmbienceLoop": "sounds/outside/rain" }
#include "audio/audio_clip.h"
#include "object/described.h"

class LocationAudioData : public Asset {
  DESCRIBED;

 public:
  const Handle<AudioClip>& GameMusicIntro() const { return _gameMusicIntro; }
  const Handle<AudioClip>& GameMusicLoop() const { return _gameMusicLoop; }
  float GameMusicVolume() const { return _gameMusicVolume; }
  const Handle<AudioClip>& AmbienceIntro() const { return _ambienceIntro; }
  const Handle<AudioClip>& AmbienceLoop() const { return _ambienceLoop; }
  const Handle<AudioClip>& AmbienceEnd() const { return _ambienceEnd; }

 private:
  Handle<AudioClip> _gameMusicIntro, _gameMusicLoop, _ambienceIntro, _ambienceLoop, _ambienceEnd;
  float _gameMusicVolume = 1;
};
