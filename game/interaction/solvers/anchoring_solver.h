#pragma once
// AnchoringSolver: hangs, seats and slots things in: while it is held over a thing that has a free anchor for it, it
// glides there, and is attached when the finger lifts.
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/solvers/anchoring_container.h"
#include "game/interaction/solvers/solver.h"

class AnchoringSolverCallbackReceiver;
class SolverCallbackReceiver;

class AnchoringSolver : public IPlacementSolver, public ISolverData {
  DESCRIBED;

 public:
  static constexpr const char* CurrentAnchorKey = "CurrentAnchor";  // in its data, a Ref<IAnchor>

  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override;
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override;
  void EndPreview() override;
  bool ConfirmInteraction() override;
  void ClearInformation() override;
  std::shared_ptr<IGenericData> Data() const override { return _data; }
  PlacingNeeds Needs() const override { return {}; }
  std::optional<RestingPlace> FindRest(const PlaceToTry& place) const override;
  std::optional<RestingPlace> FindRest() const override;
  bool PutDown(const RestingPlace& place) override;

 private:
  std::optional<IAnchoringContainer::Found> FindAnchor(const RayHit& hit) const;
  void SetCurrent(Ref<IAnchor> anchor);
  void Reserve(bool isReserved);
  Ref<AnchoringSolverCallbackReceiver> ShowToReceiver();  // which anchor it is; none: another kind of receiver
  void BeginGlide(Vec3 from);
  void HighlightTarget(bool isOn);

  float _previewLerpLength = 0.15f;  // seconds
  Ref<SolverCallbackReceiver> _callbackReceiver;
  bool _highlightTarget = false, _highlightVisualHandlerStack = true;

  Ref<SceneObject> _root;
  Ref<IAttachment> _attachment;
  Ref<VisualHandler> _visuals, _targetVisuals;
  std::shared_ptr<GenericData> _data = std::make_shared<GenericData>();
  IAnchoringContainer::Found _found;  // by the last IsCompatible
  Ref<IAnchor> _currentAnchor;        // that is shown
  Quat _previousRotation;
  float _previewTime = 0;
  Vec3 _glideStart, _glidePosition;
  Quat _glideStartRotation;
};
