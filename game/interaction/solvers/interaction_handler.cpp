#include "game/interaction/solvers/interaction_handler.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/floor_placement.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/visuals/casters/shadow_caster.h"
#include "game/visuals/outlines/visual_handler.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(InteractionHandler, "Vantor.VIX.InteractionSolvers.InteractionHandler") {
  type.Base<Component>();
  type.Field("VisualHandler", &InteractionHandler::_visualHandler);
  type.Field("Solvers", &InteractionHandler::_solvers);
  type.Field("Uses", &InteractionHandler::_uses);
  type.Field("PlacementHandler", &InteractionHandler::_placementHandler);
  type.Method("UpdateInteractions", &InteractionHandler::UpdateInteractions);
  type.Method("ConfirmInteraction", &InteractionHandler::ConfirmInteraction);
  type.Authoring(&InteractionHandler::Author);
}

void InteractionHandler::Author(Authoring& authoring) {
  authoring.Default(_visualHandler, GetComponent<VisualHandler>());
}

void InteractionHandler::OnWake() {
  const auto firstPlace = std::find_if(_solvers.begin(), _solvers.end(), [](const auto& solver) {
    return dynamic_cast<IPlacementSolver*>(&solver->Acting());
  });
  _solvers.insert(firstPlace, std::move_iterator(_uses.begin()), std::move_iterator(_uses.end()));
  _uses.clear();
  for (const auto& solver : _solvers) {
    solver->Initialize(OwnObject(), _visualHandler);
    if (auto* placing = dynamic_cast<IPlacementSolver*>(solver.get())) _placementSolvers.push_back(placing);
  }
}

void InteractionHandler::OnDestroyed() {
  for (const auto& solver : _solvers) solver->Dispose();
  _placementSolvers.clear();
}

void InteractionHandler::Tell(SolverEventType type, ISolver* solver, const RayHit& hit, bool hasSucceeded) {
  GameEventDispatcher::DispatchEvent(SolverGameEvent{.EventType = type,
                                                     .Solver = solver,
                                                     .DraggedObject = OwnObject(),
                                                     .RaycastHit = hit,
                                                     .ConfirmSuccess = hasSucceeded});
}

void InteractionHandler::EndPreview(const RayHit& hit) {
  ISolver* const solver = std::exchange(_currentSolver, nullptr);
  if (!solver) return;
  solver->EndPreview();
  Tell(SolverEventType::EndPreview, solver, hit);
}

std::optional<RestingPlace> InteractionHandler::FindRest(Vec3 from) const {
  if (!_placementHandler) return {};
  return _placementHandler->FindRest({OwnObject(), _placementSolvers, from});
}

std::optional<RestingPlace> InteractionHandler::FindHop(int* patience) const {
  constexpr Vec3 Held(0, 0.3f, 0);  // as high as a drag holds what has hopped
  int enough = 100;
  if (!_placementHandler) return {};
  return _placementHandler->FindRest({.Thing = OwnObject(),
                                      .Solvers = _placementSolvers,
                                      .From = OwnObject().Position() + Held,
                                      .Patience = patience ? patience : &enough,
                                      .IsHop = true});
}

std::optional<RestingPlace> InteractionHandler::FindRestOrPile(Vec3 from, Vec3 pile) const {
  if (!_placementHandler) return {};
  return _placementHandler->FindRest({OwnObject(), _placementSolvers, from, pile});
}

std::optional<RestingPlace> InteractionHandler::FindRestBelow(Vec3 from, Occasion when, int* patience) const {
  if (!_placementHandler) return {};
  return _placementHandler->FindRest(
      {.Thing = OwnObject(), .Solvers = _placementSolvers, .From = from, .Patience = patience, .Here = when});
}

// What a drop at this moment would come to. Hooks, pots and bins show by themselves.
std::optional<Vec3> InteractionHandler::FindLanding() const {
  // Looks: in a crowd the blob stays below a doll, and the hand glides on. Each of hers takes longer than a cup's.
  int patience = HasTag(OwnObject(), CharacterTags::Character) ? 50 : 1000;
  const auto held = GetComponent<DollhouseDragAndDroppable>();
  const auto* placing = dynamic_cast<IPlacementSolver*>(_currentSolver);
  if (!held || (_currentSolver && !placing)) return {};
  std::optional<RestingPlace> place;
  Guarded(this, [&] {
    if (placing) place = placing->FindRest();
    if (!place)
      place = _placementHandler->FindRest(
          {OwnObject(), _placementSolvers, OwnObject().Position(), held->FormerPlace(), &patience});
  });
  return place && !place->Holder ? std::optional(place->Position) : std::nullopt;
}

// A search takes a millisecond or more: a hand in full swing needs none, and one at rest only few. In a crowded room it
// takes longer, and comes less often.
void InteractionHandler::ShowLanding() {
  constexpr float Quick = 1, Interval = 0.1f, Rest = 0.5f, Near = 0.005f;  // metres a second; seconds; metres
  constexpr float MostOfTime = 0.04f;
  const auto shadow = GetComponent<ShadowCaster>();
  if (!shadow || !_placementHandler) return;
  const Vec3 place = OwnObject().Position();
  const float way = glm::distance(place, std::exchange(_heldAt, place));
  if (way > Quick * Time::Delta()) {
    _triedFrom.reset();
    shadow->SetLanding({});
    return;
  }
  const float age = Time::Now() - _triedAt;
  if (age < _pause || (_triedFrom && age < (glm::distance(place, *_triedFrom) < Near ? Rest : Interval))) return;
  _triedFrom = place;
  _triedAt = Time::Now();
  const double start = Time::RealTime();
  shadow->SetLanding(FindLanding());
  _pause = float(Time::RealTime() - start) / MostOfTime;
}

void InteractionHandler::UpdateInteractions(const SolverInput& input) {
  ShowLanding();  // by what the last frame has found, as a drop would
  ISolver* compatible = nullptr;
  for (size_t i = 0; i < _solvers.size() && !compatible; ++i)
    if (_solvers[i]->IsCompatible(input)) compatible = _solvers[i].get();
  if (_currentSolver != compatible) EndPreview(input.Hit);

  if (!compatible || !compatible->ValidateInteraction(input)) {
    EndPreview(input.Hit);
  } else if (!_currentSolver) {
    _currentSolver = compatible;
    compatible->StartPreview();
    if (auto* updater = dynamic_cast<ICameraBrainUpdater*>(compatible)) updater->SetCameraBrainUpdateMethod();
    Tell(SolverEventType::StartPreview, compatible, input.Hit);
  }
  if (compatible || !_visualHandler) return;
  _visualHandler->EnableOutline(false, true);
  _visualHandler->SetShadowStatus(false);
}

void InteractionHandler::DropTo(const RestingPlace& place, bool isSeen) {
  _place = place;
  SimulateEventSystemDragAndDrop(OwnObject(), isSeen);
  _place.reset();
}

void InteractionHandler::ConfirmInteraction() {
  const auto held = GetComponent<DollhouseDragAndDroppable>();
  if (held && held->IsOverItsPlace()) return;  // it was only lifted
  ISolver* const solver = std::exchange(_currentSolver, nullptr);
  bool hasSucceeded = false;
  if (solver) Guarded(this, [&] { hasSucceeded = solver->ConfirmInteraction(); });  // else it is put down nearby
  Tell(SolverEventType::ConfirmInteraction, solver, {}, hasSucceeded);
  if (!hasSucceeded && _placementHandler) {
    bool isPlaced = false;
    Guarded(this, [&] {
      isPlaced = (_place && PutDownAt(OwnObject(), *_place)) ||
                 _placementHandler->FindPlacement(OwnObject(), _placementSolvers);
    });
    if (held) held->HasNoPlace = !isPlaced;
  }
  for (const auto& one : _solvers) one->ClearInformation();
  StageServices::SetHintsEnabled(true);  // a solver that shows what a drop would do has switched them off
  if (_visualHandler) _visualHandler->EnableOutline(false, true);
}
