#include "game/interaction/solvers/stacking_solver.h"

#include <algorithm>

#include "animation/camera_rig.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/raycast_helper.h"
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

void StackingSolver::StartPreview() {
  if (_callbackReceiver) _callbackReceiver->StartPreview();
}

void StackingSolver::EndPreview() {
  StageServices::SetHintsEnabled(true);
  if (_callbackReceiver) _callbackReceiver->EndPreview();
}

void StackingSolver::SetCameraBrainUpdateMethod() { StageServices::SetCameraPhase(CameraPhase::PhysicsStep); }

PlacingNeeds StackingSolver::Needs() const {
  return {_surfaceLayerMask, _collisionLayerMask, _validationMode, _sitsAbove};
}

// ---- What lies below it ----

Bounds StackingSolver::BoundsAt(Vec3 held) const {
  const Bounds bounds = _rootCollider->WorldBounds();
  return {bounds.Center + held - _root->Position(), bounds.Extents};
}

// Just above the highest thing under its middle, so that the ray down begins outside of that.
Vec3 StackingSolver::AboveOthers(const Bounds& bounds, const RayHit& hit) const {
  std::array<RayHit, 8> buffer;
  const Box foot{{bounds.Center.x, hit.Point.y, bounds.Center.z}, bounds.Extents, {}};
  const float way = bounds.Center.y - hit.Point.y;
  float best = bounds.Min().y, height = best;
  for (const RayHit& met : Physics::BoxCastAll(foot, {0, 1, 0}, buffer, {.Layers = _collisionLayerMask}, way)) {
    if (met.Hit->OwnObject().IsBelow(*_root) || IsStillComing(met.Hit->OwnObject())) continue;
    const float top = met.Hit->WorldBounds().Max().y;
    if (bounds.Center.y < top) continue;
    best = std::max(best, top);
    height = best + Physics::ContactOffset;
  }
  return {bounds.Center.x, std::max(Physics::ContactOffset, height), bounds.Center.z};
}

RayHit StackingSolver::FindSurface(Vec3 origin) const {
  return RaycastHelper::RaycastExceptSelf(*_root, origin, RaycastHelper::Down(),
                                          {.Layers = _surfaceLayerMask | _collisionLayerMask});
}

// ---- The preview ----

bool StackingSolver::IsCompatible(const SolverInput& input) {
  if (!_rootCollider || !_droppable || !input.Hit) return false;
  _surfaceHit = FindSurface(AboveOthers(_rootCollider->WorldBounds(), input.Hit));
  return bool(_surfaceHit);
}

void StackingSolver::ShowLanding() {
  StageServices::SetHintsEnabled(true);
  if (!_visuals) return;
  _visuals->EnableOutline(false, true);
  _visuals->SetShadowStatus(true);
}

bool StackingSolver::ValidateInteraction(const SolverInput& input) {
  _lastValidated.reset();
  ShowLanding();
  if (!_surfaceHit) return false;
  if (!_rules) _rules.emplace(*_root, Needs());
  _surfaceHit = _rules->RestOn(_surfaceHit);
  if (_rules->WhyNot(_surfaceHit, input.Pointer ? Occasion::Held : Occasion::LetGo) != Fault::None) return false;
  if (input.Pointer) _lastValidated = _rootCollider->WorldBounds().Center;
  return true;
}

// ---- Where it would come to rest ----

std::optional<RestingPlace> StackingSolver::FindRest(const PlaceToTry& place) const {
  if (!_rootCollider || !_droppable) return {};
  const Vec3 origin = AboveOthers(BoundsAt(place.From), place.Below);
  const RayHit surface = MovesToys(place.When) ? RaycastHelper::RaycastExceptSelf(*_root, origin, RaycastHelper::Down(),
                                                                                  {_surfaceLayerMask})
                                               : FindSurface(origin);
  return surface ? RestOn(surface, place.When, place.Rules, place.From) : std::nullopt;
}

// What it was held over counts, unless it has moved since then, or the table there has gone.
std::optional<RestingPlace> StackingSolver::FindRestFrom(Vec3 held) const {
  constexpr float Moved = 0.1f;
  const Bounds bounds = BoundsAt(held);
  const Vec3 way = glm::abs(bounds.Center - _lastValidated.value_or(bounds.Center));
  const bool hasMoved = !_surfaceHit || way.x > Moved || way.z > Moved;
  const RayHit surface = hasMoved ? FindSurface({bounds.Center.x, bounds.Min().y, bounds.Center.z}) : _surfaceHit;
  if (!surface) return {};
  return RestOn(surface, Occasion::LetGo, _rules ? PlacingRules(*_rules) : PlacingRules(*_root, Needs()), held);
}

std::optional<RestingPlace> StackingSolver::RestOn(RayHit surface, Occasion occasion, const PlacingRules& rules,
                                                   Vec3 held) const {
  if (occasion != Occasion::Returns) surface = rules.RestOn(surface);
  if (rules.WhyNot(surface, occasion, BoundsAt(held).Min().y) != Fault::None) return {};
  // The surface was found below the middle of the thing, which need not be where it has its origin.
  const Bounds bounds = _rootCollider->WorldBounds();
  const Vec3 aside = bounds.Center - _root->Position();
  RestingPlace rest{surface.Point - Vec3(aside.x, 0, aside.z)};
  // Some models begin a little above their origin: what does not touch a table stays behind when that is pulled away.
  if (surface.Hit->GetComponent<ISurface>())
    rest.Position.y -=
        std::clamp(bounds.Min().y - _root->Position().y, -Physics::ContactOffset, Physics::ContactOffset);
  const Vec3 before = _droppable->PositionBeforeDrag();
  if (occasion == Occasion::Returns && glm::length(rest.Position - before) < Unmoved) rest.Position = before;
  return rest;
}

// ---- It comes to rest ----

bool StackingSolver::PutDown(const RestingPlace& place) {
  ShowLanding();
  StartPreview();
  LieDown(place);
  return true;
}

bool StackingSolver::ConfirmInteraction() {
  const std::optional<RestingPlace> place = FindRest();
  if (place) LieDown(*place);
  if (!place && _callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
  return place.has_value();
}

// On the table, where a doll that sits at its edge hides all things.
Box StackingSolver::RoomBehind(Vec3 place) const {
  constexpr float Depth = 0.5f, Height = 0.06f;  // metres
  const Vec3 doll = _rootCollider->WorldBounds().Extents;
  return {place + Vec3(0, Height, doll.z + Depth / 2), {doll.x / 2, Height / 2, Depth / 2}, {}};
}

void StackingSolver::LieDown(const RestingPlace& place) {
  _droppable->DropTargetPosition = place.Position;
  LockPlace(*_root, place.Position);
  if (place.Position.y > _sitsAbove && !_droppable->IsSimulatingStartTouch()) {
    std::vector<Ref<SceneObject>> toys =
        ToysInTheWay(RoomBehind(place.Position), *_root);  // first, for the best places
    std::ranges::copy(ToysInTheWay(*_root, place.Position), std::back_inserter(toys));
    HopAside(std::move(toys));
  }
  if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(true);
}
