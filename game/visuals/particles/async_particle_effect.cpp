#include "game/visuals/particles/async_particle_effect.h"

#include "assets/template.h"
#include "object/log.h"
#include "object/type.h"
#include "render/particles/particles.h"

TYPE(AddressedAsyncParticleEffect, "Vantor.Game.Particles.AddressedAsyncParticleEffect") {
  type.ShortForm("AssetReference", &AddressedAsyncParticleEffect::_assetReference);
  type.Event("Loaded", &AddressedAsyncParticleEffect::Loaded);
  type.Event("Unloaded", &AddressedAsyncParticleEffect::Unloaded);
}
TYPE(AsyncParticleEffectAsset, "Vantor.Game.Particles.AsyncParticleEffectAsset") {
  type.Base<Asset>();
  type.Field("Effect", &AsyncParticleEffectAsset::_effect);
}

void AddressedAsyncParticleEffect::Play(Ref<SceneObject> parent, bool instantiateInWorldSpace) {
  Begin({.Parent = parent, .Pose = instantiateInWorldSpace ? Keep::World : Keep::Local});
}

void AddressedAsyncParticleEffect::Play(Vec3 position, Quat rotation, Ref<SceneObject> parent) {
  Begin({.Parent = parent, .Position = position, .Rotation = rotation});
}

void AddressedAsyncParticleEffect::Begin(const Placement& placement) {
  if (!_assetReference.HasKey()) return;
  Stop();
  _parent = placement.Parent;
  _hadParent = bool(_parent);
  _making = _assetReference.Instantiate(placement);
  _making.Completed().Add(this, &AddressedAsyncParticleEffect::OnMade);
}

void AddressedAsyncParticleEffect::OnMade(Request<> making) {
  if (making != _making) return;
  const Ref<SceneObject> made = _making.Result();
  if (!made && _hadParent && !_parent) return;  // the room was left meanwhile
  if (!made) return Log::Exception(making.Error());
  _particles = made->GetComponent<::ParticleSystem>();
  if (!_particles) return;
  _particles->Stopped.Add(this, &AddressedAsyncParticleEffect::OnGone);
  _particles->Destroyed.Add(this, &AddressedAsyncParticleEffect::OnGone);
  Loaded(this);
  if (_particles) _particles->Play();  // whoever heard of it may have stopped it
}

void AddressedAsyncParticleEffect::OnGone() {
  Stop();
  Unloaded(this);
}

void AddressedAsyncParticleEffect::Stop() {
  if (_particles) _particles->Stopped.RemoveAll(this), _particles->Destroyed.RemoveAll(this);
  _particles = {};
  _making.Release();
  _making = {};
}
