// PointerConversionSolver: for things that go where the finger points, not where they are held above: a towel onto its
// hook.
//
//   { "type": "PointerConversionSolver", "InternalSolver": { "type": "AnchoringSolver" },
//     "LayerMask": ["Terrain", "Walls", "Touchable"] }                                     // never through a wall
#include <array>

#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/solver.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"

class PointerConversionSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    _rootCollider = root.GetComponent<Collider>();
    if (_internalSolver) _internalSolver->Initialize(root, visuals);
  }
  bool IsCompatible(const SolverInput& input) override {
    if (!_internalSolver || !_rootCollider || !input.Pointer || !input.Pointer->Hit.Source) return false;
    std::array<RayHit, 8> hits;
    const RayHit pointed = GetTargetHit(*input.Pointer,
                                        {.Rigidbody = _rootCollider->AttachedBody(),
                                         .Shape = _rootCollider,
                                         .Layers = _layerMask,
                                         .OnTriggers = _includeTriggerColliders ? Triggers::Find : Triggers::Skip},
                                        hits);
    return _internalSolver->IsCompatible({pointed, input.AllHits, input.Pointer});
  }
  bool ValidateInteraction(const SolverInput& input) override { return _internalSolver->ValidateInteraction(input); }
  void StartPreview() override { _internalSolver->StartPreview(); }
  void EndPreview() override { _internalSolver->EndPreview(); }
  bool ConfirmInteraction() override { return _internalSolver->ConfirmInteraction(); }
  void ClearInformation() override {
    if (_internalSolver) _internalSolver->ClearInformation();
  }
  void Dispose() override {
    if (_internalSolver) _internalSolver->Dispose();
  }
  ISolver& Acting() override { return _internalSolver ? _internalSolver->Acting() : *this; }

 private:
  std::unique_ptr<ISolver> _internalSolver;
  bool _includeTriggerColliders = false;
  LayerMask _layerMask = HouseLayers::Touchable;
  Ref<Collider> _rootCollider;
};

TYPE(PointerConversionSolver, "Vantor.VIX.InteractionSolvers.PointerConversionSolver") {
  type.Field("InternalSolver", &PointerConversionSolver::_internalSolver);
  type.Field("IncludeTriggerColliders", &PointerConversionSolver::_includeTriggerColliders);
  type.Field("LayerMask", &PointerConversionSolver::_layerMask);
}
