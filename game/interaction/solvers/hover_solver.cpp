#include "game/interaction/solvers/hover_solver.h"

#include <algorithm>

#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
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
  if (_isHovering && _target && !IsActingAtDrop() && Time::Now() >= _actsAt) ActOnce();
  return true;
}

bool HoverSolver::ActOnce() {
  _actsAt = std::numeric_limits<float>::infinity();
  _actedAt = _target->Position();
  return Act(*_target);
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

void HoverSolver::ClearInformation() {
  SetTarget({});
  _actedAt.reset();
}

// Who has held a tool there until it was done wants it no second time: what was cut would be cut again.
bool HoverSolver::HasActedOn(const SceneObject& target) const {
  constexpr float Here = 0.2f;  // metres
  return _actedAt && glm::distance(*_actedAt, target.Position()) < Here;
}

bool HoverSolver::ConfirmInteraction() {
  constexpr float Stroke = 0.8f;  // seconds for which a tool that is let go at work stays there
  const auto held = _root->GetComponent<DollhouseDragAndDroppable>();
  const bool isLetGo = !(held && held->EventData() && held->EventData()->WasCanceled);
  const Ref<SceneObject> target = _target;
  bool isDone = false;
  if (isLetGo && target && !HasActedOn(*target) && CanActOn(*target)) {
    if (held && !IsActingAtDrop()) held->DropDelay = Stroke;
    isDone = ActOnce();  // it may be gone
  }
  EndHover();  // whoever hears of the drop may still ask for the target
  return isDone;
}
