#include "game/interaction/solvers/stacking_solver.h"

#include <algorithm>

#include "animation/camera_rig.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/placement_lock_service.h"
#include "game/interaction/solvers/raycast_helper.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(StackingSolver, "Vantor.VIX.Stacking.StackingSolver") {
  type.Field("SurfaceLayerMask", &StackingSolver::_surfaceLayerMask);
  type.Field("CollisionLayerMask", &StackingSolver::_collisionLayerMask);
  type.Field("ValidationMode", &StackingSolver::_validationMode);
  type.Field("CallbackReceiver", &StackingSolver::_callbackReceiver);
  type.Field("SitsAbove", &StackingSolver::_sitsAbove);
}

namespace {
constexpr float ContactOffset = Physics::ContactOffset;
constexpr float Unmoved = 0.001f;  // metres: a thing that has not moved stays exactly where it was
}  // namespace

void StackingSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _visuals = visuals;
  _rootCollider = root.GetComponent<Collider>();
  _droppable = root.GetComponent<DollhouseDragAndDroppable>();
}

void StackingSolver::ClearInformation() {
  _rules.reset();
  _lastValidated.reset();
}

std::unique_ptr<IPlacementSolver> StackingSolver::Trial() const {
  auto trial = std::make_unique<StackingSolver>(*this);
  trial->OnlyTry();
  return trial;
}

void StackingSolver::OnlyTry() {
  _onlyTries = true;
  _visuals = {};
  _callbackReceiver = {};
}

void StackingSolver::StartPreview() {
  if (_callbackReceiver) _callbackReceiver->StartPreview();
}

void StackingSolver::EndPreview() {
  StageServices::SetHintsEnabled(true);
  if (_callbackReceiver) _callbackReceiver->EndPreview();
}

void StackingSolver::SetCameraBrainUpdateMethod() { StageServices::SetCameraPhase(CameraPhase::PhysicsStep); }

// Just above the highest thing under its middle, so that the ray down begins outside of that.
float StackingSolver::FindDownwardHeight(const Bounds& bounds, const RayHit& hit) const {
  std::array<RayHit, 8> buffer;
  const Box foot{{bounds.Center.x, hit.Point.y, bounds.Center.z}, bounds.Extents, {}};
  const float way = bounds.Center.y - hit.Point.y;
  float best = bounds.Min().y, height = best;
  for (const RayHit& met : Physics::BoxCastAll(foot, {0, 1, 0}, buffer, {.Layers = _collisionLayerMask}, way)) {
    if (met.Hit->OwnObject().IsBelow(*_root)) continue;
    const float top = met.Hit->WorldBounds().Max().y;
    if (bounds.Center.y < top) continue;
    best = std::max(best, top);
    height = best + ContactOffset;
  }
  return height;
}

bool StackingSolver::FindSurface(Vec3 origin) {
  _surfaceHit = RaycastHelper::RaycastExceptSelf(*_root, origin, RaycastHelper::Down(),
                                                 {.Layers = _surfaceLayerMask | _collisionLayerMask});
  return bool(_surfaceHit);
}

bool StackingSolver::IsCompatible(const SolverInput& input) {
  if (!_rootCollider || !_droppable || !input.Hit) return false;
  const Bounds bounds = _rootCollider->WorldBounds();
  const float height = std::max(ContactOffset, FindDownwardHeight(bounds, input.Hit));
  _rayOrigin = {bounds.Center.x, height, bounds.Center.z};
  return FindSurface(_rayOrigin);
}

bool StackingSolver::ValidateSurface(Occasion occasion) {
  if (_visuals) {
    _visuals->EnableOutline(false, true);
    _visuals->SetShadowStatus(true);
  }
  if (_droppable->MovesToys)
    _surfaceHit = RaycastHelper::RaycastExceptSelf(*_root, _rayOrigin, RaycastHelper::Down(), {_surfaceLayerMask});
  if (!_surfaceHit) return false;
  StageServices::SetHintsEnabled(true);
  if (!_rules)
    _rules.emplace(*_root, PlacingNeeds{_surfaceLayerMask, _collisionLayerMask, _validationMode, _sitsAbove});
  if (_droppable->IsSimulatingStartTouch()) occasion = Occasion::Returns;
  if (occasion != Occasion::Returns) _surfaceHit = _rules->RestOn(_surfaceHit);
  return _rules->WhyNot(_surfaceHit, occasion) == Fault::None;
}

bool StackingSolver::ValidateInteraction(const SolverInput& input) {
  _lastValidated.reset();
  if (!ValidateSurface(input.Pointer ? Occasion::Held : Occasion::LetGo)) return false;
  if (input.Pointer) _lastValidated = _rootCollider->WorldBounds().Center;
  return true;
}

// The table below it may have gone meanwhile, too.
bool StackingSolver::HasMoved() const {
  if (!_surfaceHit) return true;
  if (!_lastValidated) return false;
  const Vec3 way = glm::abs(_rootCollider->WorldBounds().Center - *_lastValidated);
  return way.x > 0.1f || way.z > 0.1f;
}

bool StackingSolver::ConfirmInteraction() {
  const Bounds bounds = _rootCollider->WorldBounds();
  const bool wasHeld = _lastValidated.has_value(), hasMoved = HasMoved();
  const bool isFound = !hasMoved || FindSurface({bounds.Center.x, bounds.Min().y, bounds.Center.z});
  if (!isFound || ((hasMoved || wasHeld) && !ValidateSurface(Occasion::LetGo))) {
    if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
    return false;
  }
  // The surface was found below the middle of the thing, which need not be where it has its origin.
  const Vec3 aside = bounds.Center - _root->Position(), place = _surfaceHit.Point;
  Vec3 target = place - Vec3(aside.x, 0, aside.z);
  // Some models begin a little above their origin: what does not touch a table stays behind when that is pulled away.
  if (_surfaceHit.Hit->GetComponent<ISurface>())
    target.y -= std::clamp(bounds.Min().y - _root->Position().y, 0.0f, ContactOffset);
  const Vec3 before = _droppable->PositionBeforeDrag();
  if (_droppable->IsSimulatingStartTouch() && glm::length(target - before) < Unmoved) target = before;
  _droppable->DropTargetPosition = target;
  if (_onlyTries) return true;
  if (const auto locks = CoreServices::Get<PlacementLockService>())
    locks->LockArea(_root->InstanceId(), {place, bounds.Extents});
  const Box room{place + Vec3(0, bounds.Extents.y + ContactOffset, 0), bounds.Extents, {}};
  if (_droppable->MovesToys && !FindOtherPlaces(ToysInTheWay(room, *_root), *_root)) {
    _droppable->MovesToys = false;  // the room is too full for that
    _droppable->DropTargetPosition.reset();
    if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
    return false;
  }
  if (_rules->SitsAt(place) && !_droppable->IsSimulatingStartTouch()) HopAside(ToysInTheWay(room, *_root));
  if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(true);
  return true;
}
