// DanceSmoke: lets smoke rise, at most three puffs at a time, each in the colours of the song that plays.
//
//   "DanceSmoke": { "StateToggle": "Rail/Note/StateToggle", "VfxAsset": "props/dance_floor/smoke", "Entries": [...] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "/DanceSmoke.TrySpawn" }]
#include <algorithm>
#include <deque>

#include "assets/template.h"
#include "authored/authoring.h"
#include "game/core/time/timer.h"
#include "game/props/dancing/color_provider.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "object/log.h"
#include "object/type.h"
#include "render/particles/particles.h"

struct SmokeColors {
  ParticleColor GroundStart, PrimaryVertical, SecondaryVertical;
};
TYPE(SmokeColors, "Vantor.VIX.Content.BoltessaDanceActivity.SmokeColors") {
  type.Field("GroundStart", &SmokeColors::GroundStart);
  type.Field("PrimaryVertical", &SmokeColors::PrimaryVertical);
  type.Field("SecondaryVertical", &SmokeColors::SecondaryVertical);
}

// Shows that a button has done something: until so long after it did that last.
class PartyControlPanelButtonEffect : public Component {
  DESCRIBED;

 public:
  void Play() {
    if (_vfx && !_timer.IsStarted()) {
      if (_vfx->IsActiveItself())
        Log::Warning("Effect was at level 0 but the object was enabled; it should be disabled.", this);
      _vfx->SetActive(true);
    }
    _timer.SetDuration(_duration);
    _timer.Start();
  }

 protected:
  void OnWake() override { _timer.Completed.Add(this, &PartyControlPanelButtonEffect::Hide); }
  void OnDisabled() override {
    _timer.Stop();
    Hide();
  }

 private:
  void Hide() {
    if (_vfx) _vfx->SetActive(false);
  }
  Ref<SceneObject> _vfx;
  float _duration = 2;  // seconds
  AutoTimer _timer{this, 2};
};
TYPE(PartyControlPanelButtonEffect, "Vantor.VIX.Content.BoltessaDanceActivity.PartyControlPanelButtonEffect") {
  type.Base<Component>();
  type.Field("Vfx", &PartyControlPanelButtonEffect::_vfx);
  type.Field("Duration", &PartyControlPanelButtonEffect::_duration).NonNegative();
  type.Method("Play", &PartyControlPanelButtonEffect::Play);
}

class DanceSmoke : public ObjectProvider<SmokeColors> {
  DESCRIBED;

 public:
  void TrySpawn() {
    if (!IsActiveAndEnabled()) return;
    const auto free = std::ranges::find(_puffs, false, &AddressedAsyncParticleEffect::IsBusy);
    if (free == _puffs.end()) return;
    free->Play(_parent, false);
    if (_buttonEffect) _buttonEffect->Play();
  }

 protected:
  void OnWake() override {
    ObjectProvider::OnWake();
    if (!_vfxAsset.HasKey()) return Log::Error("No reference for a VFX to spawn.", this);
    for (int i = 0; i < MostPuffs; ++i) _puffs.emplace_back(_vfxAsset);
  }
  void OnDestroyed() override {
    for (AddressedAsyncParticleEffect& puff : _puffs) puff.Stop();
  }

 private:
  static constexpr int MostPuffs = 3;
  void Author(Authoring& authoring) { authoring.Default(_parent, Ref<SceneObject>(OwnObject())); }

  Ref<SceneObject> _parent;
  AssetRef<Template> _vfxAsset;
  Ref<PartyControlPanelButtonEffect> _buttonEffect;
  std::deque<AddressedAsyncParticleEffect> _puffs;  // none moves: what they load answers to them
};
TYPE(DanceSmoke, "Vantor.VIX.Content.BoltessaDanceActivity.DanceSmoke") {
  type.Base<Component>();
  type.Field("StateToggle", &DanceSmoke::_stateToggle);
  type.Field("Entries", &DanceSmoke::_entries);
  type.Field("Parent", &DanceSmoke::_parent);
  type.Field("VfxAsset", &DanceSmoke::_vfxAsset);
  type.Field("ButtonEffect", &DanceSmoke::_buttonEffect);
  type.Method("TrySpawn", &DanceSmoke::TrySpawn);
  type.Authoring(&DanceSmoke::Author);
}

// Stands in the smoke, and takes its colours from the DanceSmoke above it.
class DanceSmokeColorer : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {  // before its first smoke
    const Ref<DanceSmoke> provider = GetAbove<DanceSmoke>();
    if (!provider) return;
    provider->ObjectSet.Add(this, &DanceSmokeColorer::Show);
    Show(provider->Object());
  }

 private:
  using Systems = std::vector<Ref<ParticleSystem>>;
  void Show(const SmokeColors& colors) {
    ForEach(_groundSmokes, [&](ParticleSystem& smoke) { smoke.StartColor = colors.GroundStart; });
    ForEach(_primaryVerticalSmokes, [&](ParticleSystem& smoke) { smoke.ColorOverLife = colors.PrimaryVertical; });
    ForEach(_secondaryVerticalSmokes, [&](ParticleSystem& smoke) { smoke.ColorOverLife = colors.SecondaryVertical; });
  }
  template <class F>
  static void ForEach(const Systems& systems, F colour) {
    for (const Ref<ParticleSystem>& system : systems)
      if (system) colour(*system);
  }
  Systems _groundSmokes, _primaryVerticalSmokes, _secondaryVerticalSmokes;
};
TYPE(DanceSmokeColorer, "Vantor.VIX.Content.BoltessaDanceActivity.DanceSmokeColorer") {
  type.Base<Component>();
  type.Field("GroundSmokes", &DanceSmokeColorer::_groundSmokes);
  type.Field("PrimaryVerticalSmokes", &DanceSmokeColorer::_primaryVerticalSmokes);
  type.Field("SecondaryVerticalSmokes", &DanceSmokeColorer::_secondaryVerticalSmokes);
}
