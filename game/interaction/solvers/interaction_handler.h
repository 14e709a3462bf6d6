#pragma once
// InteractionHandler: asks the solvers of a held thing, in order, what a drop would do here, shows it, and has it done
// when the finger lifts. What nobody takes is put down nearby.
//
//   "InteractionHandler": { "Uses": [{ "type": "KnifeSolver" }] }            // of what extends props/base/thing
//
// Uses are what a thing is good for. Its base has the frame around them, which few things write anew: bin and doll
// before, and behind them the places where it can lie, stand or hang.
//
//   "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }, { "type": "StackingSolver" }],
//                           "PlacementHandler": { "type": "FloorPlacement" } }
#include <memory>
#include <vector>

#include "game/interaction/solvers/solver.h"
#include "scene/component.h"

class Authoring;

class InteractionHandler : public Component {
  DESCRIBED;

 public:
  const std::vector<std::unique_ptr<ISolver>>& Solvers() const { return _solvers; }  // in order, uses among them
  void UpdateInteractions(const SolverInput& input);                                 // each frame while it is held
  void ConfirmInteraction();

  // Where it would come to rest, let go there: not where it was before. None: it finds no place, or lost patience after
  // so many looks. Moves nothing.
  std::optional<RestingPlace> FindRest(Vec3 from) const;
  std::optional<RestingPlace> FindHop(int* patience = nullptr) const;      // out of the way, and near
  std::optional<RestingPlace> FindRestOrPile(Vec3 from, Vec3 pile) const;  // else it comes to lie on what is there
  std::optional<RestingPlace> FindRestBelow(Vec3 from, Occasion when, int* patience = nullptr) const;  // right there
  void DropTo(const RestingPlace& place, bool isSeen = true);  // as out of a hand, else it is there at once

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Author(Authoring& authoring);
  void EndPreview(const RayHit& hit);
  void ShowLanding();
  std::optional<Vec3> FindLanding() const;
  void Tell(SolverEventType type, ISolver* solver, const RayHit& hit, bool hasSucceeded = false);

  Ref<VisualHandler> _visualHandler;
  std::vector<std::unique_ptr<ISolver>> _solvers, _uses;  // the latter join the others when it wakes
  std::unique_ptr<IPlacementHandler> _placementHandler;
  ISolver* _currentSolver = nullptr;  // whose preview runs
  std::vector<IPlacementSolver*> _placementSolvers;
  std::optional<RestingPlace> _place;  // of this drop, found before

  // Where its blob shows the landing: found from there, at that time.
  std::optional<Vec3> _triedFrom;
  float _triedAt = 0, _pause = 0;
  Vec3 _heldAt;  // in the last frame
};
