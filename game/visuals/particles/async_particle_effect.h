#pragma once
// AddressedAsyncParticleEffect: an effect that is loaded when it plays, and gone when its last particle is.
//
//   AddressedAsyncParticleEffect _splash;            // a field; data names its template: "effects/splash"
//   _splash.Loaded.Add(this, &Pot::OnSplashLoaded);  // to colour it, just before it begins
//   _splash.Play(OwnObject(), false);
//
// It shows one at a time: playing again drops what still plays. Who wants several at once has several.
#include "assets/asset_ref.h"
#include "loop/request.h"
#include "object/described.h"
#include "object/event.h"
#include "object/maths.h"
#include "scene/component.h"

class ParticleSystem;
class Template;
struct Placement;

class AddressedAsyncParticleEffect : public Object {
  DESCRIBED;

 public:
  Event<Ref<AddressedAsyncParticleEffect>> Loaded;    // just before it begins
  Event<Ref<AddressedAsyncParticleEffect>> Unloaded;  // it has ended, or something has destroyed it

  AddressedAsyncParticleEffect() = default;
  explicit AddressedAsyncParticleEffect(AssetRef<Template> assetReference) : _assetReference(assetReference) {}

  void Play(Ref<SceneObject> parent, bool instantiateInWorldSpace);
  void Play(Vec3 position, Quat rotation, Ref<SceneObject> parent);
  void Stop();  // at once, and silently; whoever has it calls this at the latest in OnDestroyed

  Ref<::ParticleSystem> ParticleSystem() const { return _particles; }  // empty unless it plays
  bool IsBusy() const { return _particles || !_making.IsDone(); }      // it plays, or is still to come

 private:
  void Begin(const Placement& placement);
  void OnMade(Request<> making);
  void OnGone();

  AssetRef<Template> _assetReference;
  Request<Ref<SceneObject>> _making;
  Ref<SceneObject> _parent;
  bool _hadParent = false;
  Ref<::ParticleSystem> _particles;
};

// One effect that many things name: { "type": "AsyncParticleEffectAsset", "Effect": "effects/hearts" }. It flies at the
// place where it was asked for last.
class AsyncParticleEffectAsset : public Asset {
 public:
  void Play(Ref<SceneObject> parent) { _effect.Play(parent, false); }

 private:
  DESCRIBED;
  AddressedAsyncParticleEffect _effect;
};
