// DestructionSolver: what is let go over a bin is thrown away.
//
//   "Solvers": [{ "type": "DestructionSolver" }, ... ]             // first: the others would put it beside it
//
// A bin on the screen counts before one in the room behind it, and no bin of the room counts behind a button or a tray.
// What stands behind a bin is not over it when it is taken from there, until the finger has been elsewhere, or points
// at the bin itself. Nor is what hangs into it from a finger beside it: long things are wide too. A balloon's string
// and a lamp's foot end far below the finger: a bin that this comes to is meant, too, but not one that it was over when
// it took what stands before that. What a child has not let go itself, as during a call, goes back to where it was
// taken from.
#include <algorithm>

#include "game/core/house_layers.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/solver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class DestructionSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    _rootObject = root;
    _visualHandler = visuals;
  }
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override {
    if (_destructionZone) _destructionZone->EnterZone(*_rootObject);
    StageServices::SetHintsEnabled(false);
  }
  void EndPreview() override {
    if (_destructionZone) _destructionZone->ExitZone(*_rootObject);
    StageServices::SetHintsEnabled(true);
    Forget();
  }
  bool ConfirmInteraction() override {
    const Ref<IDestructionZone> zone = _destructionZone;
    Forget();
    if (!zone) return false;
    const auto held = _rootObject->GetComponent<DollhouseDragAndDroppable>();
    if (held && !held->IsCreatedFromTray && held->EventData() && held->EventData()->WasCanceled) {
      zone->ExitZone(*_rootObject);
      return held->PutBack();
    }
    zone->ObjectDroppedInZone(*_rootObject);
    return true;
  }
  void ClearInformation() override {
    _destructionZone = _hiding = _behind = {};
    _hasLooked = _hasPointed = false;
  }
  void Dispose() override {
    if (_destructionZone && _rootObject) EndPreview();  // something else has destroyed it in mid-air
  }

 private:
  Ref<IDestructionZone> FindZone(const SolverInput& input);
  Ref<IDestructionZone> FindPointedZone(const PointerEvent& finger);
  static bool IsBesideFinger(const Collider& bin, const SolverInput& input);
  bool IsOnlyHiding(Ref<IDestructionZone> zone, const SolverInput& input);
  void SetTargetVisual(Ref<VisualHandler> visual);
  void Forget() {
    _destructionZone = {};
    SetTargetVisual({});
  }

  Ref<IDestructionZone> _destructionZone;
  Ref<IDestructionZone> _hiding;  // it was taken from behind that one
  Ref<IDestructionZone> _behind;  // it was taken from before that one
  bool _hasLooked = false, _hasPointed = false;
  Ref<SceneObject> _rootObject;
  Ref<VisualHandler> _visualHandler, _targetVisual;
  bool _isHeld = false;
  Vec3 _heldAt;  // it stays there while it is over the bin
};

TYPE(DestructionSolver, "Vantor.VIX.Destruction.DestructionSolver") {}

Ref<IDestructionZone> DestructionSolver::FindZone(const SolverInput& input) {
  bool isOnScreen = false;
  if (input.Pointer) {
    for (const Ref<SceneObject>& hovered : input.Pointer->Hovered) {
      if (!hovered || !(HouseLayers::ScreenElements | HouseLayers::GUI).Has(hovered->Layer())) continue;
      if (const auto zone = hovered->GetComponent<IDestructionZone>()) return zone;
      isOnScreen = true;
    }
  }
  const Ref<IDestructionZone> pointed = input.Pointer ? FindPointedZone(*input.Pointer) : nullptr;
  if (isOnScreen) return {};
  const bool isBelow = input.Hit && !IsBesideFinger(*input.Hit.Hit, input);
  const Ref<IDestructionZone> zone = isBelow ? input.Hit.Hit->GetComponent<IDestructionZone>() : nullptr;
  return zone ? zone : pointed;
}

Ref<IDestructionZone> DestructionSolver::FindPointedZone(const PointerEvent& finger) {
  Ref<IDestructionZone> zone;
  for (const Ref<SceneObject>& hovered : finger.Hovered) {
    if (hovered == _rootObject) return {};  // it has just been taken, and hides what lies behind it
    if (hovered && !zone) zone = hovered->GetComponent<IDestructionZone>();
  }
  if (!std::exchange(_hasPointed, true)) _behind = zone;
  if (zone != _behind) _behind = {};
  return zone == _behind ? nullptr : zone;
}

bool DestructionSolver::IsBesideFinger(const Collider& bin, const SolverInput& input) {
  constexpr float Rim = 0.05f;  // metres
  const Ref<Camera> eye = input.Pointer ? DragCamera(*input.Pointer) : nullptr;
  if (!eye) return false;
  const Bounds bounds = bin.WorldBounds();
  const Vec3 half(bounds.Extents.x + Rim, 0, 0);
  const float finger = input.Pointer->Position.x;
  return finger < eye->WorldToScreen(bounds.Center - half).x || finger > eye->WorldToScreen(bounds.Center + half).x;
}

bool DestructionSolver::IsOnlyHiding(Ref<IDestructionZone> zone, const SolverInput& input) {
  const auto bin = zone.As<Component>();
  const bool isPointedAt =
      !input.Pointer || (bin && std::ranges::count(input.Pointer->Hovered, Ref<SceneObject>(bin->OwnObject())) > 0);
  if (!std::exchange(_hasLooked, true)) _hiding = zone;
  if (zone != _hiding || isPointedAt) _hiding = {};
  return zone && zone == _hiding;
}

bool DestructionSolver::IsCompatible(const SolverInput& input) {
  const Ref<IDestructionZone> zone = FindZone(input);
  if (IsOnlyHiding(zone, input)) return false;
  if (!zone || !zone->IsDestructible(*_rootObject)) return false;
  _isHeld = zone->ObjectBehaviour() & ObjectBehaviourInZoneFlags::Immobilize;
  if (!_destructionZone) {
    _heldAt = _rootObject->Position();
  } else if (_destructionZone != zone) {
    _destructionZone->ExitZone(*_rootObject);
    zone->EnterZone(*_rootObject);
  }
  _destructionZone = zone;
  return true;
}

bool DestructionSolver::ValidateInteraction(const SolverInput&) {
  if (_isHeld) _rootObject->SetPosition(_heldAt);
  if (_visualHandler) {
    _visualHandler->SetOutlineColor(InteractionColor::Destructible, true);
    _visualHandler->SetShadowStatus(true);
  }
  const auto zone = _destructionZone.As<Component>();
  const auto bin = zone ? zone->GetComponent<CompositeObject>() : nullptr;
  if (bin) SetTargetVisual(bin->GetCachedComponent<VisualHandler>());
  if (_targetVisual) _targetVisual->SetOutlineColor(InteractionColor::Destructible, true);
  return true;
}

void DestructionSolver::SetTargetVisual(Ref<VisualHandler> visual) {
  if (_targetVisual && _targetVisual != visual) _targetVisual->EnableOutline(false, true);
  _targetVisual = visual;
}
