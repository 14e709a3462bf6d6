#pragma once
// InteractionHandler: asks the solvers of a held thing, in order, what a drop would do here, shows it, and has it done
// when the finger lifts. What nobody takes is put down nearby.
//
//   "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }, { "type": "AnchoringSolver" },
//                                       { "type": "StackingSolver" }], "PlacementHandler": { "type": "FloorPlacement" }
//                                       }
#include <memory>
#include <vector>

#include "game/interaction/solvers/solver.h"
#include "scene/component.h"

class Authoring;

class InteractionHandler : public Component {
  DESCRIBED;

 public:
  const std::vector<std::unique_ptr<ISolver>>& Solvers() const { return _solvers; }
  void UpdateInteractions(const SolverInput& input);  // each frame while it is held
  void ConfirmInteraction();

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Author(Authoring& authoring);
  void EndPreview(const RayHit& hit);
  void Tell(SolverEventType type, ISolver* solver, const RayHit& hit, bool hasSucceeded = false);

  Ref<VisualHandler> _visualHandler;
  std::vector<std::unique_ptr<ISolver>> _solvers;
  std::unique_ptr<IPlacementHandler> _placementHandler;
  ISolver* _currentSolver = nullptr;  // whose preview runs
  std::vector<IPlacementSolver*> _placementSolvers;
};
