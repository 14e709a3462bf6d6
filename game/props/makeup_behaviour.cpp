// MakeupBehaviour: a powder brush has one colour, for the ribbon that it draws and for its powder, and dabs at a face
// that it is held to. MakeupSpawnerBehaviour: the pot that it is drawn from puffs in that colour.
//
//   "MakeupBehaviour": { "Trail": "Ribbon", "ParticlesVFX": ["Powder"], "MainVFXColor": { "A": "#FFC03A" } }
//   "wire": [{ "on": "SolverCallbackReceiver.StartedPreview", "call": "MakeupBehaviour.StartPreview" }]
#include "animation/animator.h"
#include "authored/authoring.h"
#include "object/type.h"
#include "render/particles/particles.h"
#include "render/particles/trail.h"
#include "scene/component.h"

class MakeupBehaviour : public Component {
  DESCRIBED;

 public:
  const ParticleColor& MainVFXColor() const { return _mainVFXColor; }
  void StartPreview() { SetHovering(true); }
  void EndPreview() { SetHovering(false); }
  // The doll has it now.
  void ConfirmInteraction() {
    SetHovering(false);
    Rest();
    for (const Ref<ParticleSystem>& particles : _particlesVFX) particles->Stop();
  }

 protected:
  void OnWake() override {
    for (const Ref<ParticleSystem>& particles : _particlesVFX) particles->StartColor = _mainVFXColor;
    if (_trail) _trail->Colors = _trailColor;
    Rest();
  }

 private:
  void SetHovering(bool isHovering) {
    if (_animator) _animator->SetBool("IsHovering", isHovering);
  }
  void Rest() {
    if (_animator) _animator->CrossFade("Idle", 0);
  }
  void Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<Animator>()); }

  Ref<Animator> _animator;
  Gradient _trailColor;
  Ref<TrailRenderer> _trail;
  ParticleColor _mainVFXColor;
  std::vector<Ref<ParticleSystem>> _particlesVFX;
};
TYPE(MakeupBehaviour, "Vantor.VIX.Content.Makeup.MakeupBehaviour") {
  type.Base<Component>();
  type.Field("Animator", &MakeupBehaviour::_animator);
  type.Field("TrailColor", &MakeupBehaviour::_trailColor);
  type.Field("Trail", &MakeupBehaviour::_trail);
  type.Field("MainVFXColor", &MakeupBehaviour::_mainVFXColor);
  type.Field("ParticlesVFX", &MakeupBehaviour::_particlesVFX);
  type.Method("StartPreview", &MakeupBehaviour::StartPreview);
  type.Method("EndPreview", &MakeupBehaviour::EndPreview);
  type.Method("ConfirmInteraction", &MakeupBehaviour::ConfirmInteraction);
  type.Authoring(&MakeupBehaviour::Author);
}

class MakeupSpawnerBehaviour : public Component {
  DESCRIBED;

 public:
  void ObjectSpawned(Ref<SceneObject> spawned) {
    const auto makeup = spawned ? spawned->GetComponent<MakeupBehaviour>() : nullptr;
    if (!makeup) return;
    for (const Ref<ParticleSystem>& particles : _particlesVFX) particles->StartColor = makeup->MainVFXColor();
  }

 private:
  std::vector<Ref<ParticleSystem>> _particlesVFX;
};
TYPE(MakeupSpawnerBehaviour, "Vantor.VIX.Content.Makeup.MakeupSpawnerBehaviour") {
  type.Base<Component>();
  type.Field("ParticlesVFX", &MakeupSpawnerBehaviour::_particlesVFX);
  type.Method("ObjectSpawned", &MakeupSpawnerBehaviour::ObjectSpawned);
}
