#include "game/audio_video/manager/location_audio_data.h"

#include "object/type.h"

TYPE(LocationAudioData, "Vantor.Audio.LocationAudioData") {
  type.Base<Asset>();
  type.Field("GameMusicIntro", &LocationAudioData::_gameMusicIntro);
  type.Field("GameMusicLoop", &LocationAudioData::_gameMusicLoop);
  type.Field("GameMusicVolume", &LocationAudioData::_gameMusicVolume);
  type.Field("AmbienceIntro", &LocationAudioData::_ambienceIntro);
  type.Field("AmbienceLoop", &LocationAudioData::_ambienceLoop);
  type.Field("AmbienceEnd", &LocationAudioData::_ambienceEnd);
}
