// CombinationsTelemetry: what a child makes of what: by recipes, in pots and bowls, out of a pot into a bowl, and by
// putting one ingredient onto another thing. Stands in the room.
#include <algorithm>

#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/events.h"
#include "object/type.h"

// Turns what happens in the room into counters and logged events. While the component is enabled,
// recipe, solver and destruction events reach their handlers; a handler reduces its event to a
// Combination and passes it to Count, which raises the kept counters and logs a
// CombinationCompletedEvent. Recipes take longer: the names are read when the operation is
// announced, but Count runs only when that operation reports its completion. The set of keys
// counted so far decides whether a combination also raises the unique count of the session.
class CombinationsTelemetry : public Component {
 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Holds names as copies, not references to things, so OnRecipe can keep one until the dish is
  // done. The other handlers fill it by position, so the order of the fields matters: Result and
  // Key are both strings, and swapping them would still compile.
  struct Combination {
    std::string First, Second, MergeType, Result;
    std::string Key;             // of those that are the same
    const char* Kind = nullptr;  // a further counter; none: it is neither food nor fuel
  };
  void Count(const Combination& made);
  void OnRecipe(const AlchemyGameEvent& event);
  void OnSolver(const SolverGameEvent& event);
  void OnPutInto(const std::string& thing, const IAnchor& pot);
  void OnServed(const IGenericData& serving);
  void OnIngredientGiven(const IGenericData& gift, SolverEventType type);
  void OnDestroyedIn(Ref<SceneObject> thing, Ref<IDestructionZone> zone);

  std::set<std::string> _uniqueCombinations;
};

TYPE(CombinationsTelemetry, "Vantor.VIX.Telemetry.Behaviours.CombinationsTelemetry") { type.Base<Component>(); }

namespace {
using Keys = CustomUserPropertyKeys;

const char* KindOf(const std::vector<Tag>& tags) {
  const auto isFood = [](const Tag& tag) { return tag == Tag(PropTags::Food) || tag == Tag(PropTags::Cookable); };
  return std::ranges::any_of(tags, isFood) ? Keys::TotalFoodCombinations : nullptr;
}

// Goes from the component to its object and up to the CompositeObject above it. A part that is no
// component, or has no composite above it, gives null, which NameAt turns into an empty name.
Ref<SceneObject> ThingAt(const Object& part) {
  const auto* component = dynamic_cast<const Component*>(&part);
  const auto thing = component ? component->OwnObject().GetAbove<CompositeObject>() : nullptr;
  return thing ? Ref<SceneObject>(thing->OwnObject()) : nullptr;
}

std::string NameAt(const Object& part) {
  const Ref<SceneObject> thing = ThingAt(part);
  return thing ? TelemetryNames::OfThing(*thing) : "";
}
}  // namespace

void CombinationsTelemetry::OnEnabled() {
  GameEventDispatcher::AddEventHandler<AlchemyGameEvent>(this, &CombinationsTelemetry::OnRecipe);
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(this, &CombinationsTelemetry::OnSolver);
  if (const auto destruction = CoreServices::Get<IDestructionService>())
    destruction->ObjectDestroyed.Add(this, &CombinationsTelemetry::OnDestroyedIn);
}

// Operations still under way keep their Completed handler. Those are stopped by the check of
// IsActiveAndEnabled in OnRecipe.
void CombinationsTelemetry::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<AlchemyGameEvent>(this, &CombinationsTelemetry::OnRecipe);
  GameEventDispatcher::RemoveEventHandler<SolverGameEvent>(this, &CombinationsTelemetry::OnSolver);
  if (const auto destruction = CoreServices::Get<IDestructionService>()) destruction->ObjectDestroyed.RemoveAll(this);
}

void CombinationsTelemetry::Count(const Combination& made) {
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  // Without the counters no event is logged either.
  if (!counters) return;
  counters->IncrementIntValue(Keys::TotalCombinations, 1);
  // The insertion succeeds only for a new key, so a repeated combination raises the total but not
  // the unique count.
  if (_uniqueCombinations.insert(made.Key).second) counters->IncrementIntValue(Keys::SessionUniqueCombinations, 1);
  if (made.Kind) counters->IncrementIntValue(made.Kind, 1);
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  // LogEvent is given only the type, so the fields must be set on the event from Get before it is
  // called.
  auto& event = events->Get<CombinationCompletedEvent>();
  event.SetIngredients(made.First, made.Second);
  event.SetMergeType(made.MergeType);
  event.SetCombinationResult(made.Result);
  events->LogEvent<CombinationCompletedEvent>();
}

// It counts once its dish stands there. By then what it was made of is gone.
void CombinationsTelemetry::OnRecipe(const AlchemyGameEvent& event) {
  const auto& input = event.Operation->Input();
  // Only the first two inputs are told. Fewer than two, or an empty one among them, counts as
  // nothing.
  if (input.size() < 2 || !input[0] || !input[1]) return;
  const auto isTool = [](const Ref<CombinableBehaviour>& thing) {
    return bool(thing->OwnObject().GetComponent<IAlchemyTool>());
  };
  const bool hasTool = isTool(input[0]) || isTool(input[1]);
  // A tool makes this a hover, and Kind then comes from the other input; with two tools it is read
  // from the second. If that finds no food, or there is no tool, the tags of the finished dish
  // decide.
  Combination made{.First = NameAt(*input[0]), .Second = NameAt(*input[1]), .MergeType = hasTool ? "hover" : "combine"};
  // A cake's slices are told by what holds them together, and that is no food.
  if (hasTool) made.Kind = KindOf((isTool(input[0]) ? input[1] : input[0])->Tags());
  event.Operation->Completed.Add(this, [this, made](Ref<CombinationOperation> operation) {
    if (!operation->Dish || !IsActiveAndEnabled()) return;
    Combination complete = made;
    // The dish alone is the key, so two recipes that end in the same dish are one unique
    // combination.
    complete.Result = complete.Key = TelemetryNames::OfThing(*operation->Dish);
    const auto tags = operation->Dish->GetComponent<SceneObjectTags>();
    if (tags && !complete.Kind) complete.Kind = KindOf(tags->Tags());
    Count(complete);
  });
}

void CombinationsTelemetry::OnSolver(const SolverGameEvent& event) {
  // A drop must have succeeded; a manual trigger passes without that.
  const bool isDrop = event.EventType == SolverEventType::ConfirmInteraction && event.ConfirmSuccess;
  if (!isDrop && event.EventType != SolverEventType::ManualTrigger) return;
  const auto* telling = event.Acting<ISolverData>();
  if (!telling || !event.DraggedObject) return;
  const IGenericData& data = *telling->Data();
  // The order decides. An anchoring solver ends here even if it has no anchor, then a provider in
  // the data means an ingredient, and the rest goes to OnServed, which drops it unless both
  // serving tags are there.
  if (event.Acting<AnchoringSolver>()) {
    const auto place = data.Get<Ref<IAnchor>>(AnchoringSolver::CurrentAnchorKey);
    if (place) OnPutInto(TelemetryNames::OfThing(*event.DraggedObject), *place);
  } else if (data.Get<Ref<IIngredientProvider>>(IngredientSolverKeys::Provider)) {
    OnIngredientGiven(data, event.EventType);
  } else {
    OnServed(data);
  }
}

void CombinationsTelemetry::OnPutInto(const std::string& thing, const IAnchor& pot) {
  const std::string id = pot.ID();
  if (id != "StewPot" && id != "SaladBar") return;
  // A thing named Carrot in the StewPot gives the result Carrot_StewPot and the key CarrotStewPot.
  // It counts as food whatever its tags are, since only the two places above get this far.
  Count({thing, id, "combine", thing + "_" + id, thing + id, Keys::TotalFoodCombinations});
}

void CombinationsTelemetry::OnServed(const IGenericData& serving) {
  const auto from = serving.Get<Ref<SceneObjectTags>>(ServingSolverKeys::InputTags);
  const auto into = serving.Get<Ref<SceneObjectTags>>(ServingSolverKeys::OutputTags);
  if (!from || !into) return;
  const std::string input = NameAt(*from), output = NameAt(*into);
  Count({input, output, "hover", input + "_" + output, input + output, Keys::TotalFoodCombinations});
}

void CombinationsTelemetry::OnIngredientGiven(const IGenericData& gift, SolverEventType type) {
  // OnSolver has already found the provider in this data, so it is used unchecked. The receiver
  // may be missing, which leaves the second name empty.
  const auto ingredient = gift.Get<Ref<IIngredientProvider>>(IngredientSolverKeys::Provider)->GetIngredient();
  const auto receiver = gift.Get<Ref<IIngredientReceiver>>(IngredientSolverKeys::Receiver);
  if (!ingredient) return;
  const std::string id = ingredient->ID(), name = receiver ? NameAt(*receiver.As<Object>()) : "";
  const char* mergeType = type == SolverEventType::ConfirmInteraction ? "combine" : "hover";
  Count({id, name, mergeType, id + "_" + name, id + name, KindOf(ingredient->IngredientTags())});
}

void CombinationsTelemetry::OnDestroyedIn(Ref<SceneObject> thing, Ref<IDestructionZone> zone) {
  const std::optional<Tag> fuel = Tag::TryGetValue("FireAccelerant");
  const std::string fire = zone ? zone->ID() : "";
  const auto tags = thing ? thing->GetComponent<SceneObjectTags>() : nullptr;
  // These checks also guard the lines below: without a zone the name is empty and holds no "Fire",
  // and without a thing there are no tags.
  if (!fuel || fire.find("Fire") == fire.npos || !tags || !tags->Contains(*fuel)) return;
  const std::string name = TelemetryNames::OfThing(*thing);
  // The key leaves out the fire: the same fuel burnt in two fireplaces has two results but is one
  // unique combination.
  Count({name, fire, "combine", name + "_" + fire, name, Keys::TotalFireCombinations});
}
