#include "game/alchemy/recipes/alchemy_combination_service.h"

#include <algorithm>

#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/taken_thing.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/things.h"
#include "game/scene/triggers/reactable_events.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(TaggedScriptableReactableEvent, "Vantor.VIX.Alchemy.TaggedScriptableReactableEvent") {
  type.Field("Event", &TaggedScriptableReactableEvent::Event);
  type.Field("TagComparison", &TaggedScriptableReactableEvent::TagComparison);
}
TYPE(AlchemyCombinationService, "Vantor.VIX.Alchemy.AlchemyCombinationService") {
  type.Base<Component>();
  type.Field("ReactionEvents", &AlchemyCombinationService::_reactionEvents);
}

// A recipe on its way.
struct AlchemyCombinationService::Run {
  std::unique_ptr<CombinationOperation> Operation;
  Manner How;
  std::shared_ptr<int> Deed;  // shared by those that change places together; how many of them are not ready yet
  std::vector<TakenThing> Taken;
  std::vector<Ref<CombinableBehaviour>> Blocked;
  std::vector<std::shared_ptr<const TransferData>> Carried;
  std::vector<Tag> Tags;  // of all that went in

  std::vector<ComingThing> Results;

  void Take();
  Ref<SceneObject> Dish() const { return Results.empty() ? nullptr : Results.front().Thing(); }
  bool IsComplete() const;
  bool HasSucceeded() const;
  void PutDown() const;
  void Unblock() const {
    for (const Ref<CombinableBehaviour>& thing : Blocked)
      if (thing) thing->SetIsTaken(false);
  }

  template <class F>
  void ForEachPart(F visit) const {
    const Ref<SceneObject> dish = Dish();
    if (const auto composite = dish ? dish->GetComponent<CompositeObject>() : nullptr)
      composite->ForEachCachedComponent<IGradualResult>([&](const Ref<IGradualResult>& part) { visit(*part); });
  }
};

namespace {
// What a thing stands on, and what that stands on, as far as it takes part in recipes.
std::vector<Ref<CombinableBehaviour>> CombinablesBelow(const CombinableBehaviour& thing) {
  std::vector<Ref<CombinableBehaviour>> below;
  for (Ref<SceneObject> support = SupportOf(thing.OwnObject()); support; support = SupportOf(*support))
    if (const auto combinable = support->GetComponent<CombinableBehaviour>()) below.push_back(combinable);
  return below;
}
}  // namespace

// ---- Taking ----

void AlchemyCombinationService::Run::Take() {
  for (const Ref<CombinableBehaviour>& thing : Operation->Input()) {
    Tags.insert(Tags.end(), thing->Tags().begin(), thing->Tags().end());
    const auto composite = thing->GetComponent<CompositeObject>();
    if (!composite) continue;
    composite->ForEachCachedComponent<ITransferInput>([&](const Ref<ITransferInput>& part) {
      if (auto data = part->GetTransferData()) Carried.push_back(std::move(data));
    });
  }
  if (How.BlocksDownwards)
    for (const Ref<CombinableBehaviour>& thing : Operation->Input())
      for (const Ref<CombinableBehaviour>& below : CombinablesBelow(*thing)) {
        below->SetIsTaken(true);
        Blocked.push_back(below);
      }
  for (const Ref<CombinableBehaviour>& thing : Operation->Input())
    if (thing->IsDestructable()) Taken.emplace_back(*thing, How.KeepsStack);
  for (TakenThing& thing : Taken) thing.PutDownLoad();
}

void AlchemyCombinationService::HandleOperation(std::unique_ptr<CombinationOperation> operation, Manner manner) {
  if (!operation) throw NullArgumentError("operation");
  std::vector<std::unique_ptr<CombinationOperation>> operations;
  operations.push_back(std::move(operation));
  HandleOperations(std::move(operations), manner);
}

void AlchemyCombinationService::HandleOperations(std::vector<std::unique_ptr<CombinationOperation>> operations,
                                                 Manner manner) {
  const auto deed = std::make_shared<int>(0);
  std::vector<Run*> begun;
  for (std::unique_ptr<CombinationOperation>& operation : operations) {
    if (!operation->IsInputOffered()) {  // somebody was quicker
      operation->Completed(operation);
      continue;
    }
    Run& run = *begun.emplace_back(_runs.emplace_back(std::make_unique<Run>()).get());
    run.Operation = std::move(operation);
    run.How = manner;
    run.Deed = deed;
    run.Take();
  }
  *deed = int(begun.size());
  for (Run* run : begun) {
    Guarded(this, [&] { GameEventDispatcher::DispatchEvent(AlchemyGameEvent{run->Operation}); });
    StartRoutine(Carry(*run));
  }
}

void AlchemyCombinationService::Consume(SceneObject& thing) {
  DropThings(UnloadThing(thing));
  UseUpThing(thing);
}

// ---- On the way ----

Routine AlchemyCombinationService::Carry(Run& run) {
  CombinationOperation& operation = *run.Operation;
  Routine introduction = Play(operation.Intro, operation);
  co_await introduction;
  for (const Ref<CombinableBehaviour>& thing : operation.Input())
    if (thing) Guarded(this, [&] { thing->Combined(thing); });
  Routine conclusion = Play(operation.Outro, operation);
  co_await conclusion;
  Routine making = Make(run);
  co_await making;
  if (--*run.Deed == 0) Exchange(run.Deed);
}

Routine AlchemyCombinationService::Play(Handle<CombinationSequenceAsset> sequence, CombinationOperation& operation) {
  Tween playing;
  if (sequence) Guarded(this, [&] { playing = sequence->Activate(operation); });
  RoutineWait played = Until([playing] { return !playing.IsPlaying(); });
  co_await played;
}

Routine AlchemyCombinationService::Make(Run& run) {
  CombinationOperation& operation = *run.Operation;
  for (const AssetRef<Template>& result : operation.Results())
    run.Results.emplace_back(result, SpawnSettings{{}, operation.Position, operation.Rotation});
  for (const ComingThing& result : run.Results) {
    co_await result.Made();
    const Ref<SceneObject> made = result.Root();
    if (!made) continue;
    operation.Output.push_back(made);
    Guarded(this, [&] { operation.ObjectInstantiated(&operation, made); });
  }
  for (const ComingThing& result : run.Results) co_await result.Ready();
  if (!run.Dish()) co_return;
  HandOver(run.Carried, *run.Dish());
  const float latest = Time::Now() + ComingThing::LongestWait;
  RoutineWait complete = Until([&run, latest] { return run.IsComplete() || Time::Now() > latest; });
  co_await complete;
}

bool AlchemyCombinationService::Run::IsComplete() const {
  bool isComplete = true;
  ForEachPart([&](const IGradualResult& part) { isComplete &= part.IsComplete(); });
  return isComplete;
}

// ---- Giving ----

bool AlchemyCombinationService::Run::HasSucceeded() const {
  bool isThere = Dish() && IsComplete() && std::ranges::all_of(Taken, &TakenThing::IsThere);
  ForEachPart([&](const IGradualResult& part) { isThere &= part.IsThere(); });
  return isThere;
}

void AlchemyCombinationService::Run::PutDown() const {
  if (How.KeepsStack || !Operation->Dish) return;
  PutDownThing(*Operation->Dish);
  ForEachPart([](IGradualResult& part) { part.PutDown(); });
}

void AlchemyCombinationService::Exchange(const std::shared_ptr<int>& deed) {
  std::vector<std::unique_ptr<Run>> ending, others;
  for (std::unique_ptr<Run>& run : _runs) (run->Deed == deed ? ending : others).push_back(std::move(run));
  _runs = std::move(others);
  for (const std::unique_ptr<Run>& run : ending) run->HasSucceeded() ? Give(*run) : GiveBack(*run);
  for (const std::unique_ptr<Run>& run : ending) Guarded(this, [&] { run->Operation->Completed(run->Operation); });
  for (const std::unique_ptr<Run>& run : ending) run->PutDown();
}

void AlchemyCombinationService::Give(Run& run) {
  const auto attachment = run.Dish()->GetBelow<IAttachment>();
  run.Operation->Dish = attachment ? attachment->Root() : run.Dish();
  for (ComingThing& result : run.Results) result.Join(StageLayerID);
  for (TakenThing& thing : run.Taken) thing.MakeWay();
  run.ForEachPart([](IGradualResult& part) { part.JoinRoom(); });
  for (TakenThing& thing : run.Taken) thing.UseUp();
  run.Unblock();
  React(run);
}

void AlchemyCombinationService::GiveBack(Run& run) {
  run.Results.clear();
  run.Operation->Output.clear();
  for (TakenThing& thing : run.Taken) thing.GiveBack();
  run.Unblock();
}

void AlchemyCombinationService::React(const Run& run) const {
  for (const TaggedScriptableReactableEvent& reaction : _reactionEvents)
    if (reaction.Event && reaction.TagComparison.AreTagsMatching(run.Tags))
      return reaction.Event->SendEvent(run.Dish()->Position(), {});
}

// ---- Life ----

AlchemyCombinationService::AlchemyCombinationService() = default;
AlchemyCombinationService::~AlchemyCombinationService() = default;

void AlchemyCombinationService::OnEnabled() { CoreServices::Set<AlchemyCombinationService>(this); }

void AlchemyCombinationService::OnDisabled() {
  CoreServices::Remove<AlchemyCombinationService>(this, false);
  StopRoutines();
  for (const std::unique_ptr<Run>& run : std::exchange(_runs, {})) GiveBack(*run);
}
