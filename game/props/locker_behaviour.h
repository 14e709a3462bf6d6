#pragma once
// LockerBehaviour: something flies out of a locker the first time it opens in a visit.
//
//   "LockerBehaviour": { "VfxHolder": "/Surprise", "ParticleAsset": "props/lockers/Hearts" }
//   "wire": [{ "on": "Container.Opened", "call": "LockerBehaviour.DoorOpen" }]
#include "game/visuals/particles/async_particle_effect.h"
#include "scene/component.h"

class AudioPlayer;

class LockerBehaviour : public Component {
  DESCRIBED;

 public:
  void DoorOpen();

 private:
  bool _wasVFXPlayed = false;
  Ref<SceneObject> _vfxHolder;
  Handle<AsyncParticleEffectAsset> _particleAsset;
  Ref<AudioPlayer> _audioPlayer;
  int32_t _audioIndex = 0;
};
