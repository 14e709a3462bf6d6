// FloorBoundSolver: keeps furniture on the floor. Where built-in counters block the way, it stays in front of them, and
// it glides after the finger.
#include "animation/camera_rig.h"
#include "animation/smoothing.h"
#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/stacking_solver.h"
#include "game/interaction/solvers/stage_services.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class FloorBoundSolver : public IPlacementSolver, public ICameraBrainUpdater {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override;
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override { _stacking.StartPreview(); }
  void EndPreview() override { _stacking.EndPreview(); }
  bool ConfirmInteraction() override;
  void ClearInformation() override;
  void SetCameraBrainUpdateMethod() override;
  PlacingNeeds Needs() const override { return _stacking.Needs(); }
  std::optional<RestingPlace> FindRest(const PlaceToTry& place) const override { return _stacking.FindRest(place); }
  std::optional<RestingPlace> FindRest() const override;
  bool PutDown(const RestingPlace& place) override { return _stacking.PutDown(place); }

 private:
  Vec3 LetGoAt() const;
  std::optional<RayHit> FindFloorBeside(const Collider& blocker, const SolverInput& input) const;
  bool IsBehindWall(Vec3 place, const SolverInput& input) const;

  StackingSolver _stacking;  // its settings are authored with this one's
  Ref<SceneObject> _root;
  Ref<DollhouseDragAndDroppable> _droppable;
  std::optional<Vec3> _currentPosition, _targetPosition;
  Vec3 _velocity;
  bool _isBlocked = false;
};

TYPE(FloorBoundSolver, "Vantor.VIX.InteractionSolvers.FloorBoundSolver") {
  type.Field("InternalStackingSolver", &FloorBoundSolver::_stacking);
}

namespace {
constexpr float SmoothTime = 0.1f;
}  // namespace

void FloorBoundSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _droppable = root.GetComponent<DollhouseDragAndDroppable>();
  _stacking.Initialize(root, visuals);
}

void FloorBoundSolver::ClearInformation() {
  _currentPosition.reset();
  _targetPosition.reset();
  _velocity = {};
  _stacking.ClearInformation();
}

void FloorBoundSolver::SetCameraBrainUpdateMethod() { StageServices::SetCameraPhase(CameraPhase::LateFrame); }

// The floor under that border of the blocker which is nearer to where the finger points; else under the other one.
std::optional<RayHit> FloorBoundSolver::FindFloorBeside(const Collider& blocker, const SolverInput& input) const {
  const Ref<Camera> camera = DragCamera(*input.Pointer);
  if (!camera) return {};
  const Ray ray = camera->ScreenRay(input.Pointer->Position);
  RayHit near = blocker.Raycast(ray), far = blocker.Raycast({ray.At(1000), -ray.Direction});
  if (glm::length(far.Point - input.Hit.Point) < glm::length(near.Point - input.Hit.Point)) std::swap(near, far);
  const float top = blocker.WorldBounds().Max().y;
  const auto look = [&](const RayHit& border, float offset) {
    return border ? Physics::Raycast({{border.Point.x + offset, top, border.Point.z}, {0, -1, 0}},
                                     {.Layers = HouseLayers::Terrain})
                  : RayHit();
  };
  RayHit floor = look(near, _droppable->PressHitDelta().x);
  if (!floor) floor = look(far, 0);
  return floor ? std::optional(floor) : std::nullopt;
}

bool FloorBoundSolver::IsBehindWall(Vec3 place, const SolverInput& input) const {
  for (const RayHit& hit : input.AllHits) {
    if (!hit) continue;
    const auto bypass = hit.Hit->GetComponent<IRaycastBypass>();
    if (hit.Hit->OwnObject().Layer() != HouseLayers::Walls && !(bypass && !bypass->ShouldAttemptBypass(*_root)))
      continue;
    const Vec3 way = place - hit.Point;
    return hit.Normal.x * way.x < 0 || hit.Normal.z * way.z < 0;
  }
  return false;
}

bool FloorBoundSolver::IsCompatible(const SolverInput& input) {
  std::array<Ref<Collider>, 1> blocker;
  _isBlocked = !Physics::OverlapBox({input.Hit.Point, {}, {}}, blocker, {.Layers = HouseLayers::DragBlockers}).empty();
  const Vec3 held = _droppable->FrameDragData().TargetPosition;
  if (!_isBlocked) {
    _targetPosition = held;
    return _stacking.IsCompatible(input);
  }
  SolverInput beside = input;
  if (!input.Pointer) {
    _currentPosition.reset();
    _targetPosition.reset();
  } else if (const std::optional<RayHit> floor = FindFloorBeside(*blocker[0], input)) {
    beside.Hit = *floor;
    _targetPosition = floor->Point + Vec3(0, Physics::ContactOffset, 0);
    if (IsBehindWall(*_targetPosition, input)) {
      beside.Hit = input.Hit;
      _targetPosition = held;
    }
  } else {
    _targetPosition.reset();
  }
  const Vec3 before = _root->Position();
  if (_targetPosition) _root->SetPosition(*_targetPosition);
  const bool isCompatible = _stacking.IsCompatible(beside);
  _root->SetPosition(before);
  return isCompatible;
}

bool FloorBoundSolver::ValidateInteraction(const SolverInput& input) {
  if (input.Pointer && _targetPosition) {
    _currentPosition =
        SmoothDamp(_currentPosition.value_or(*_targetPosition), *_targetPosition, _velocity, SmoothTime, Time::Delta());
    _root->SetPosition(*_currentPosition);
  }
  return _stacking.ValidateInteraction(input);
}

// Not in a counter, but before it.
Vec3 FloorBoundSolver::LetGoAt() const {
  return _isBlocked ? _targetPosition.value_or(_root->Position()) : _root->Position();
}

std::optional<RestingPlace> FloorBoundSolver::FindRest() const { return _stacking.FindRestFrom(LetGoAt()); }

bool FloorBoundSolver::ConfirmInteraction() {
  _root->SetPosition(LetGoAt());
  _currentPosition.reset();
  _targetPosition.reset();
  return _stacking.ConfirmInteraction();
}
