#include "game/stage_characters/refusing/vegan_diet.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combination.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/core/services/generic_data.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/log.h"
#include "object/type.h"

TYPE(VeganDiet, "Vantor.VIX.Characters.VeganDiet") {
  type.Base<Component>();
  type.Field("Bubble", &VeganDiet::_bubble);
  type.Field("Puff", &VeganDiet::_puff);
}

namespace {
constexpr Vec3 OutOfSight{0, -2000, 0};

// What pastry keeps of its making, and what it is made with instead.
constexpr std::pair<const char*, const char*> VeganPastry[] = {{"IcingIngredient", "Vanilla"},
                                                               {"FillingIngredient", "Chocolate"},
                                                               {"FlavourIngredient", "Chocolate"},
                                                               {"CrustIngredient", "Chocolate"}};

bool IsNotVegan(std::span<const Tag> tags) { return std::ranges::count(tags, PropTags::NotVegan) > 0; }
bool IsNotVegan(const Ref<IIngredient>& ingredient) { return ingredient && IsNotVegan(ingredient->IngredientTags()); }

// The thing itself, so that only another one will do.
bool IsMadeOfAnimals(const IAttachment& thing) {
  if (!Consumables::AnimationOf(thing)) return false;
  const auto provider = thing.Root()->GetComponent<IIngredientProvider>();
  return IsNotVegan(AttachmentsExtensions::GetTags(thing)) || (provider && IsNotVegan(provider->GetIngredient()));
}

// What is in a bowl, a cup, a cake: that can be filled anew.
struct NotVeganContent {
  Ref<IServing> Serving;
  Ref<ILiquidVessel> Vessel;
  std::shared_ptr<IGenericData> Pastry;

  explicit NotVeganContent(const IAttachment& thing) {
    const Ref<CompositeObject> parts = AttachmentsExtensions::GetCompositeObject(thing);
    if (!parts) return;
    const auto serving = parts->GetCachedComponent<IServing>();
    if (serving && std::ranges::any_of(serving->Ingredients(), [](const auto& one) { return IsNotVegan(one); }))
      Serving = serving;
    const auto vessel = parts->GetCachedComponent<ILiquidVessel>();
    if (vessel && std::ranges::any_of(vessel->Liquids(),
                                      [](const LiquidLayer& layer) { return IsNotVegan(layer.Liquid.Ingredient); }))
      Vessel = vessel;
    if (!parts->HasWoken()) return;  // it would write over what it has not read yet
    parts->ForEachCachedComponent<IGenericDataReceiver>([](const auto& part) { part->DataOutOfScope(); });
    const auto keeper = parts->GetCachedComponent<IGenericDataReceiver>();
    const std::shared_ptr<IGenericData> data = keeper ? keeper->Data() : nullptr;
    if (data && std::ranges::any_of(VeganPastry, [&](const auto& slot) {
          return IsNotVegan(IngredientNamed(data->Get<std::string>(slot.first)));
        }))
      Pastry = data;
  }
  explicit operator bool() const { return Serving || Vessel || Pastry; }
};

void RefillVegan(const IAttachment& thing) {
  const NotVeganContent content(thing);
  if (content.Serving) {
    const std::string id = content.Serving->ContentID();
    const bool isStew = id == "StewPot";
    std::array vegetables{IngredientNamed(isStew ? "Tomato" : "Mushroom"),
                          IngredientNamed(isStew ? "MandrakeRoot" : "Apple"),
                          IngredientNamed(isStew ? "RedOnion" : "Artichoke")};
    content.Serving->Serve(id, vegetables);
  }
  if (content.Vessel) {
    const auto drink = [](const char* id) { return Liquid::CreateFromIngredientId(id, "Juice", {}); };
    content.Vessel->Empty();
    if (thing.Root()->Name().find("Soda") != std::string::npos) {
      content.Vessel->Fill(drink("Cola"), 1, true);
    } else {
      for (const char* id : {"Apple", "Apple", "Lettuce"}) content.Vessel->Fill(drink(id), true);
    }
  }
  if (content.Pastry) {
    for (const auto& [key, ingredient] : VeganPastry) content.Pastry->Set(key, std::string(ingredient));
    AttachmentsExtensions::GetCompositeObject(thing)->ForEachCachedComponent<IGenericDataReceiver>(
        [&](const auto& part) { part->SetData(content.Pastry); });
  }
}

std::vector<Ref<IAttachment>> WithAllOnIt(IAttachment& thing) {
  std::vector<Ref<IAttachment>> all = AttachmentsExtensions::GetChildren(thing, true);
  all.insert(all.begin(), thing);
  return all;
}

AssetRef<Template> VeganFormOf(const IAttachment& thing) {
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  std::vector<Tag> tags = AttachmentsExtensions::GetTags(thing);
  tags.insert(tags.begin(), PropTags::Vegan);
  const Combination* recipe = alchemy ? alchemy->TryGetCombination(tags) : nullptr;
  return recipe && recipe->Output && !recipe->Output->empty() ? alchemy->TryGetAssetReference(recipe->Output->front())
                                                              : AssetRef<Template>();
}
}  // namespace

bool VeganDiet::Refuses(const IAttachment& thing) const {
  const auto isRefused = [](const IAttachment& one) { return IsMadeOfAnimals(one) || NotVeganContent(one); };
  return isRefused(thing) || std::ranges::any_of(AttachmentsExtensions::GetChildren(thing, true),
                                                 [&](const Ref<IAttachment>& above) { return isRefused(*above); });
}

// ---- What takes its place is loaded ----

void VeganDiet::Prepare(IAttachment& held) {
  Forget();
  _held = held;
  for (const Ref<IAttachment>& thing : WithAllOnIt(held)) {
    if (!IsMadeOfAnimals(*thing)) continue;
    Exchange& exchange = _exchanges.emplace_back(Exchange{.Old = thing});
    const AssetRef<Template> placeholder = VeganFormOf(*thing);
    if (placeholder.HasKey()) exchange.New.emplace(placeholder, SpawnSettings{.Position = OutOfSight});
  }
  StartRoutine(Bring());
}

Routine VeganDiet::Bring() {
  for (const Exchange& exchange : _exchanges)
    if (exchange.New) co_await exchange.New->Ready();
  _isPrepared = true;
}

// ---- The exchange ----

// A child may have taken it away meanwhile.
bool VeganDiet::IsHeld(const Ref<IAttachment>& thing) const {
  return thing && thing->CurrentAnchor() && thing->Root()->IsBelow(OwnObject());
}

void VeganDiet::Substitute() {
  if (IsHeld(_held)) {
    Puff(*_held);
    for (const Ref<IAttachment>& thing : WithAllOnIt(*_held))
      if (!IsMadeOfAnimals(*thing)) RefillVegan(*thing);
  }
  for (Exchange& exchange : _exchanges) {
    if (!IsHeld(exchange.Old)) continue;
    const Ref<SceneObject> food = exchange.New ? exchange.New->Thing() : nullptr;
    if (const auto fresh = food ? food->GetComponent<IAttachment>() : nullptr) {
      Replace(*exchange.Old, *fresh, *exchange.New);
    } else {
      Log::Error("Couldn't find substitution attachment!?", exchange.Old->Root());
    }
  }
  Forget();
}

void VeganDiet::Replace(IAttachment& old, IAttachment& fresh, ComingThing& coming) {
  const Ref<SceneObject> oldRoot = old.Root();
  const Ref<IAnchor> anchor = old.CurrentAnchor();
  const Pose pose = oldRoot->WorldPose();
  const std::vector<Ref<SceneObject>> load = UnloadThing(*oldRoot);
  anchor->RemoveAttachment(old);
  fresh.Root()->SetWorldPose(pose);
  anchor->AddAttachment(fresh);
  coming.Join(AlchemyCombinationService::StageLayerID);

  for (const Ref<SceneObject>& lying : load | std::views::reverse)
    if (lying && !PutThingOnto(*lying, *fresh.Root())) SimulateEventSystemDragAndDrop(lying, true);
  UseUpThing(*oldRoot);
}

void VeganDiet::Abandon() {
  for (const Exchange& exchange : _exchanges) {
    const Ref<IAttachment> old = exchange.Old;
    if (!IsHeld(old)) continue;
    Puff(*old);
    const Ref<SceneObject> root = old->Root();
    const std::vector<Ref<SceneObject>> load = UnloadThing(*root);
    UseUpThing(*root);
    DropThings(load);
  }
  Forget();
}

void VeganDiet::Puff(const IAttachment& thing) const { ShowPassingEffect(_puff, thing.Root()->Position()); }

void VeganDiet::Forget() {
  StopRoutines();
  _exchanges.clear();
  _isPrepared = false;
  _held = {};
}
