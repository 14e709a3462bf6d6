// CharacterSolver: a thing that is held before a doll is offered to it. The doll takes, eats or refuses it.
//
//   "Solvers": [{ "type": "DestructionSolver" }, { "type": "CharacterSolver" }, ... ]     // before a shelf behind it
//
// What counts is where the child sees the thing: a little above its finger.
#include <array>

#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/solver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class CharacterSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    _root = root;
    _visuals = visuals;
    _thing = root.GetComponent<IAttachment>();
    _shape = root.GetComponent<Collider>();
  }
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override {}
  void EndPreview() override {
    SetHands({});
    StageServices::SetHintsEnabled(true);
  }
  bool ConfirmInteraction() override;
  void ClearInformation() override {
    SetHands({});
    SetWatcher({});
  }
  void Dispose() override { ClearInformation(); }

 private:
  void SetHands(const Ref<RigHandlerVIX>& hands) {
    if (_hands && _hands != hands) _hands->EndPreview();
    _hands = hands;
  }
  void SetWatcher(const Ref<CharacterLookAt>& watcher) {
    if (_watcher && _watcher != watcher) _watcher->ReleaseLookAt(*_root);
    _watcher = watcher;
    if (_watcher) _watcher->SetLookAtTarget(*_root);
  }
  Ref<CharacterLookAt> FindWatcher(const Camera& camera) const;
  static bool Carries(const Collider& thing, const SceneObject& doll) {
    const auto whole = thing.GetAbove<CompositeObject>();
    return thing.OwnObject().IsBelow(doll) || (whole && doll.IsBelow(whole->OwnObject()));
  }

  LayerMask _interactionLayerMask = LayerMask::Of(14);
  Ref<SceneObject> _root;
  Ref<VisualHandler> _visuals;
  Ref<IAttachment> _thing;
  Ref<Collider> _shape;
  Ref<RigHandlerVIX> _hands;      // that it is held out to
  Ref<CharacterLookAt> _watcher;  // whom it is near
  std::vector<Ref<Collider>> _zones;
  Vec3 _place;
};

TYPE(CharacterSolver, "Vantor.VIX.Characters.Solver.CharacterSolver") {
  type.Field("InteractionLayerMask", &CharacterSolver::_interactionLayerMask);
}

Ref<CharacterLookAt> CharacterSolver::FindWatcher(const Camera& camera) const {
  constexpr Vec3 Near[] = {{0, 0, 0}, {0.3f, 0, 0}, {-0.3f, 0, 0}, {0, -0.35f, 0}};  // metres beside it
  for (const Vec3& aside : Near) {
    const Vec3 seen = camera.WorldToScreen(_shape->WorldBounds().Center + aside);
    std::array<RayHit, 16> buffer;
    for (const RayHit& hit : Physics::RaycastAll(camera.ScreenRay({seen.x, seen.y}), buffer, {_interactionLayerMask})) {
      const auto watcher = hit.Hit->GetAbove<CharacterLookAt>();
      if (watcher && !Carries(*hit.Hit, *_root)) return watcher;
    }
  }
  return {};
}

bool CharacterSolver::IsCompatible(const SolverInput& input) {
  const Ref<Camera> camera = input.Pointer && _thing && _shape ? DragCamera(*input.Pointer) : nullptr;
  if (!camera) return false;
  SetWatcher(FindWatcher(*camera));
  const Bounds bounds = _shape->WorldBounds();
  const Vec3 seen = camera->WorldToScreen(bounds.Center);
  std::array<RayHit, 16> buffer;
  Ref<RigHandlerVIX> hands;
  _zones.clear();
  for (const RayHit& hit : Physics::RaycastAll(camera->ScreenRay({seen.x, seen.y}), buffer, {_interactionLayerMask})) {
    const auto owner = hit.Hit->GetAbove<RigHandlerVIX>();
    if (!owner || (hands && owner != hands) || !owner->IsCompatible(*_thing, *hit.Hit)) continue;
    if (!hands) {
      const bool isBehind = input.Hit && input.Hit.Distance < hit.Distance;
      if (isBehind && !Carries(*input.Hit.Hit, owner->OwnObject())) return false;
      hands = owner;
      _place = hit.Point + hit.Normal * bounds.Extents;
    }
    _zones.push_back(hit.Hit);
  }
  if (hands) SetHands(hands);
  return bool(hands);
}

bool CharacterSolver::ValidateInteraction(const SolverInput&) {
  if (!_hands->ValidateInteraction(*_thing, _zones)) return false;
  _root->SetPosition(_root->Position() + _place - _shape->WorldBounds().Center);
  if (_visuals) {
    _visuals->EnableOutline(false, true);
    _visuals->SetShadowStatus(true);
  }
  StageServices::SetHintsEnabled(false);
  return true;
}

bool CharacterSolver::ConfirmInteraction() {
  StageServices::SetHintsEnabled(true);
  const auto held = _root->GetComponent<DollhouseDragAndDroppable>();
  const bool isLetGo = !(held && held->EventData() && held->EventData()->WasCanceled);
  return isLetGo && _hands && _hands->ConfirmInteraction(*_thing, _zones);
}
