#include "game/alchemy/recipes/alchemy_combination_service.h"

#include <algorithm>

#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/taken_thing.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"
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

  Ref<SceneObject> Result;   // what was made first: a placeholder, or the thing itself
  Ref<ObjectProxy> Proxy;    // of the result, if it is to be saved
  Ref<SceneObject> Content;  // what is seen of it

  void Take();
  void HandOver() const;
  bool IsComplete() const;
  bool HasSucceeded() const;
  void PutDown() const;
  void Unblock() const {
    for (const Ref<CombinableBehaviour>& thing : Blocked)
      if (thing) thing->SetIsTaken(false);
  }

  template <class F>
  void ForEachPart(F visit) const {
    const auto composite = Content ? Content->GetComponent<CompositeObject>() : nullptr;
    if (composite)
      composite->ForEachCachedComponent<IGradualResult>([&](const Ref<IGradualResult>& part) { visit(*part); });
  }
};

namespace {
constexpr float LongestWait = 10;  // seconds until something that is still being loaded counts as missing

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
  const RunningRoutine showing = StartRoutine(Show(run));
  const float latest = Time::Now() + LongestWait;
  RoutineWait shown = Until([showing, latest] { return !showing || Time::Now() > latest; });
  co_await shown;
  if (showing) {
    showing.Stop();
    run.Content = {};
    Log::Error(operation.Combination().ToString() + " cannot be loaded in time");
  }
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
  std::vector<Request<Ref<SceneObject>>> making;
  for (const AssetRef<Template>& result : operation.Results())
    making.push_back(result.Instantiate({.Position = operation.Position, .Rotation = operation.Rotation}));
  for (size_t i = 0; i < making.size(); ++i) {
    const Request<Ref<SceneObject>> request = making[i];
    co_await request;
    const Ref<SceneObject> made = request.Result();
    if (!made) {
      Log::Error(operation.Combination().ToString() +
                 " makes nothing: " + (request.Error() ? ErrorText(request.Error()) : "the template has no key"));
      continue;
    }
    if (const auto proxy = made->GetComponent<ObjectProxy>()) {
      proxy->SetPrefabReference(AssetRef<>(operation.Results()[i].Text()));
      proxy->SetIsPersistent(false);  // until what it is made of has gone
      proxy->SetIsAutonomous(true);
    }
    operation.Output.push_back(made);
    Guarded(this, [&] { operation.ObjectInstantiated(&operation, made); });
  }
}

Routine AlchemyCombinationService::Show(Run& run) {
  run.Result = run.Operation->Output.empty() ? nullptr : run.Operation->Output.front();
  run.Proxy = run.Result ? run.Result->GetComponent<ObjectProxy>() : nullptr;
  run.Content = run.Result;
  if (const Ref<ObjectProxy> proxy = run.Proxy) {
    run.Content = {};
    proxy->LoadAssets();
    RoutineWait loaded = Until([proxy] { return !proxy || proxy->IsLoaded(); });
    co_await loaded;
    run.Content = proxy ? proxy->AssetInstance() : nullptr;
    if (!run.Content) co_return;
    if (const auto held = run.Content->GetComponent<DragAndDroppable>()) held->Cancel();  // it has a place already
    proxy->Activate();
    RoutineWait shown = Until([content = run.Content] { return !content || content->IsActive(); });
    co_await shown;
  }
  if (!run.Content) co_return;
  run.HandOver();
  RoutineWait complete = Until([&run] { return run.IsComplete(); });
  co_await complete;
}

void AlchemyCombinationService::Run::HandOver() const {
  const auto composite = Content->GetComponent<CompositeObject>();
  const auto output = composite ? composite->GetCachedComponent<ITransferOutput>() : nullptr;
  if (!output) return;
  for (const auto& data : Carried) Guarded(output.As<Object>(), [&] { output->ProcessData(data); });
}

bool AlchemyCombinationService::Run::IsComplete() const {
  bool isComplete = true;
  ForEachPart([&](const IGradualResult& part) { isComplete &= part.IsComplete(); });
  return isComplete;
}

// ---- Giving ----

bool AlchemyCombinationService::Run::HasSucceeded() const {
  bool isThere = Content && std::ranges::all_of(Taken, &TakenThing::IsThere);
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
  const auto attachment = run.Content->GetBelow<IAttachment>();
  run.Operation->Dish = attachment ? attachment->Root() : run.Content;
  if (const Ref<ObjectProxy> proxy = run.Proxy) {
    proxy->SetIsPersistent(true);
    proxy->SetDirty(true, true);
    const auto theatre = CoreServices::Get<ITheatreService>();
    const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(StageLayerID) : nullptr;
    if (layer && !proxy->Parent()) layer->Add(*proxy);
  }
  for (TakenThing& thing : run.Taken) thing.MakeWay();
  run.ForEachPart([](IGradualResult& part) { part.JoinRoom(); });
  for (TakenThing& thing : run.Taken) thing.UseUp();
  run.Unblock();
  React(run);
}

void AlchemyCombinationService::GiveBack(Run& run) {
  for (const Ref<SceneObject>& made : std::exchange(run.Operation->Output, {}))
    if (made) DestroyLater(made);
  for (TakenThing& thing : run.Taken) thing.GiveBack();
  run.Unblock();
}

void AlchemyCombinationService::React(const Run& run) const {
  for (const TaggedScriptableReactableEvent& reaction : _reactionEvents)
    if (reaction.Event && reaction.TagComparison.AreTagsMatching(run.Tags))
      return reaction.Event->SendEvent(run.Content->Position(), {});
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
