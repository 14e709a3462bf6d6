#include "game/interaction/solvers/hover_solver.h"

#include <algorithm>

#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/composites/composite_object.h"
#include "game/visuals/outlines/visual_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(HoverSolver, "Vantor.VIX.InteractionSolvers.HoverSolver") {
  type.Field("DelayDuration", &HoverSolver::_delayDuration).NonNegative();
}

void HoverSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _visuals = visuals;
}

void HoverSolver::SetTarget(Ref<SceneObject> target) {
  if (target && target == _target) return;
  const auto composite = target ? target->GetAbove<CompositeObject>() : nullptr;
  const Ref<VisualHandler> visuals = composite ? composite->GetCachedComponent<VisualHandler>() : nullptr;
  if (_targetVisuals && _targetVisuals != visuals) _targetVisuals->EnableOutline(false, true);
  _target = target;
  _targetVisuals = visuals;
  WaitAgain();
  OnTargetChanged();
}

void HoverSolver::WaitAgain(float rest) {
  _restsUntil = std::max(_restsUntil, Time::Now() + rest);
  _actsAt = _restsUntil + _delayDuration;
}

bool HoverSolver::IsCompatible(const SolverInput& input) {
  const Ref<SceneObject> target = input.Hit ? Ref<SceneObject>(input.Hit.Hit->OwnObject()) : nullptr;
  if (!target || !_root || !CanActOn(*target)) return false;
  SetTarget(target);
  return true;
}

bool HoverSolver::ValidateInteraction(const SolverInput&) {
  if (_visuals) {
    _visuals->SetOutlineColor(OwnColor, HighlightsStack);
    _visuals->SetShadowStatus(ShowsShadow);
  }
  if (_targetVisuals) _targetVisuals->SetOutlineColor(InteractionColor::Mergeable, HighlightsStack);
  if (_isHovering && _target && !IsActingAtDrop() && Time::Now() >= _actsAt) {
    _actsAt = std::numeric_limits<float>::infinity();
    Act(*_target);
  }
  return true;
}

void HoverSolver::StartPreview() {
  _isHovering = true;
  WaitAgain();
  StageServices::SetHintsEnabled(false);
  OnHoverBegan();
}

void HoverSolver::EndHover() {
  if (!std::exchange(_isHovering, false)) return;
  OnHoverEnded();
  StageServices::SetHintsEnabled(true);
}

void HoverSolver::EndPreview() {
  EndHover();
  SetTarget({});
}

bool HoverSolver::ConfirmInteraction() {
  const auto held = _root->GetComponent<DragAndDroppable>();
  const bool isLetGo = !(held && held->EventData() && held->EventData()->WasCanceled);
  const Ref<SceneObject> target = _target;
  const bool isDone = IsActingAtDrop() && isLetGo && target && CanActOn(*target) && Act(*target);  // it may be gone
  EndHover();  // whoever hears of the drop may still ask for the target
  return isDone;
}
