#pragma once
// FloorBoundSolver: keeps furniture on the floor. Where built-in counters block the way, it stays in front of them, and
// it glides after the finger.
#include "game/interaction/solvers/stacking_solver.h"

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
