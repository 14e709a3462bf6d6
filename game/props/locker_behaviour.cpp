#include "game/props/locker_behaviour.h"

#include <utility>

#include "game/audio_video/sounds/audio_player.h"
#include "object/type.h"

TYPE(LockerBehaviour, "Vantor.VIX.Content.Locker.LockerBehaviour") {
  type.Base<Component>();
  type.Field("VfxHolder", &LockerBehaviour::_vfxHolder);
  type.Field("ParticleAsset", &LockerBehaviour::_particleAsset);
  type.Field("AudioPlayer", &LockerBehaviour::_audioPlayer);
  type.Field("AudioIndex", &LockerBehaviour::_audioIndex);
  type.Method("DoorOpen", &LockerBehaviour::DoorOpen);
}

void LockerBehaviour::DoorOpen() {
  if (!_vfxHolder || std::exchange(_wasVFXPlayed, true)) return;
  if (_particleAsset) _particleAsset->Play(_vfxHolder);
  if (_audioPlayer) _audioPlayer->PlayWithIndex(_audioIndex);
}
