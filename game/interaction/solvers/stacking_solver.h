#pragma once
// StackingSolver: puts a thing down on whatever lies under it: the floor, a table, a shelf, another thing's top.
//
// PlacingRules say whether it may lie there. The place is kept free until it has landed.
#include <optional>

#include "game/core/house_layers.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/solvers/solver.h"

class DollhouseDragAndDroppable;
class SolverCallbackReceiver;

class StackingSolver : public IPlacementSolver, public ICameraBrainUpdater {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override;
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override;
  void EndPreview() override;
  bool ConfirmInteraction() override;
  void ClearInformation() override;
  void SetCameraBrainUpdateMethod() override;
  PlacingNeeds Needs() const override;
  std::optional<RestingPlace> FindRest(const PlaceToTry& place) const override;
  std::optional<RestingPlace> FindRest() const override { return FindRestFrom(_root->Position()); }
  std::optional<RestingPlace> FindRestFrom(Vec3 held) const;  // if it were there when it is let go
  bool PutDown(const RestingPlace& place) override;

 private:
  Bounds BoundsAt(Vec3 held) const;
  Vec3 AboveOthers(const Bounds& bounds, const RayHit& hit) const;
  RayHit FindSurface(Vec3 origin) const;
  std::optional<RestingPlace> RestOn(RayHit surface, Occasion occasion, const PlacingRules& rules, Vec3 held) const;
  void ShowLanding();
  void LieDown(const RestingPlace& place);
  Box RoomBehind(Vec3 place) const;

  LayerMask _surfaceLayerMask = HouseLayers::Ground, _collisionLayerMask = HouseLayers::Touchable;
  ValidationMode _validationMode = ValidationMode::Center;
  Ref<SolverCallbackReceiver> _callbackReceiver;
  float _sitsAbove = Unlimited;  // on what is higher it comes to the front edge, where a doll can dangle its legs

  Ref<SceneObject> _root;
  Ref<Collider> _rootCollider;
  Ref<DollhouseDragAndDroppable> _droppable;
  Ref<VisualHandler> _visuals;
  std::optional<PlacingRules> _rules;  // of one drag
  RayHit _surfaceHit;
  std::optional<Vec3> _lastValidated;  // the middle of its box
};
