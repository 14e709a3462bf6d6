// TrashBinBehaviour: a bin puffs when it has had something, and a moment later crumbs fly.
//
//   "TrashBinBehaviour": { "PoofParticle": "Poof", "CrumbsParticle": "Crumbs" }
//   "wire": [{ "on": "DestructionZone.ObjectDestroyed", "call": "TrashBinBehaviour.OnDestructionZoneActivated" }]
#include "game/core/time/timer.h"
#include "object/type.h"
#include "render/material.h"
#include "render/renderer.h"
#include "scene/component.h"

class TrashBinBehaviour : public Component {
  DESCRIBED;

 public:
  void OnDestructionZoneActivated() {
    Begin(_poofTimer, _poofDelay, _poofParticle);
    Begin(_crumbsTimer, _crumbsDelay, _crumbsParticle);
  }
  // Only of copies that it has to itself: what is authored belongs to other bins too.
  void SetActiveColor() {
    for (const Ref<Renderer>& renderer : _trashBinRenderers) {
      if (!renderer || renderer->Materials().empty()) continue;
      const Handle<Material> shown = renderer->Materials()[0];
      if (!shown || shown->Id()) return;
      shown->Set("_Color", _activeColor);
    }
  }

 protected:
  void OnWake() override {
    _poofTimer.Completed.Add(this, [this] { Show(_poofParticle, true); });
    _crumbsTimer.Completed.Add(this, [this] { Show(_crumbsParticle, true); });
  }
  void OnDisabled() override {
    _poofTimer.Stop();
    _crumbsTimer.Stop();
  }

 private:
  static void Begin(AutoTimer& timer, float delay, const Ref<SceneObject>& particle) {
    Show(particle, false);
    timer.SetDuration(delay);
    timer.Start();
  }
  static void Show(const Ref<SceneObject>& particle, bool isShown) {
    if (particle) particle->SetActive(isShown);
  }
  std::vector<Ref<Renderer>> _trashBinRenderers;
  Color _activeColor;
  float _poofDelay = 0.1f, _crumbsDelay = 0.3f;  // seconds
  Ref<SceneObject> _poofParticle, _crumbsParticle;
  AutoTimer _poofTimer{this}, _crumbsTimer{this};
};
TYPE(TrashBinBehaviour, "Vantor.VIX.Content.BinTrash.TrashBinBehaviour") {
  type.Base<Component>();
  type.Field("TrashBinRenderers", &TrashBinBehaviour::_trashBinRenderers);
  type.Field("ActiveColor", &TrashBinBehaviour::_activeColor);
  type.Field("PoofDelay", &TrashBinBehaviour::_poofDelay).NonNegative();
  type.Field("PoofParticle", &TrashBinBehaviour::_poofParticle);
  type.Field("CrumbsDelay", &TrashBinBehaviour::_crumbsDelay).NonNegative();
  type.Field("CrumbsParticle", &TrashBinBehaviour::_crumbsParticle);
  type.Method("SetActiveColor", &TrashBinBehaviour::SetActiveColor);
  type.Method("OnDestructionZoneActivated", &TrashBinBehaviour::OnDestructionZoneActivated);
}
