#include "game/stage_characters/meals/consumable.h"

#include <algorithm>

#include "animation/tween.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/meals/special_consumable_behaviour.h"
#include "game/visuals/liquid/liquid_renderer.h"
#include "loop/session.h"
#include "object/log.h"
#include "physics/collider.h"

namespace {
// What all kinds share.
class Meal : public IConsumable {
 public:
  explicit Meal(IAttachment& thing)
      : _root(thing.Root()),
        _tags(AttachmentsExtensions::GetTags(thing)),
        _animation(Consumables::AnimationOf(thing).value_or(ConsumableAnimationType::Eating)) {}
  Ref<SceneObject> Root() const override { return _root; }
  ConsumableAnimationType AnimationType() const override { return _animation; }
  std::span<const Tag> ConsumableTags() const override { return _tags; }
  std::span<const int> EatingReactionTypes() const override {
    static constexpr int Plain[] = {0};
    return Plain;
  }
  Handle<PotionIngredientData> Potion() const override { return _potion; }
  void OnConsumptionStarted() override { Tell(&SpecialConsumableBehaviour::OnConsumptionStarted); }
  void OnConsumptionEnded() override { Tell(&SpecialConsumableBehaviour::OnConsumptionEnded); }

 protected:
  static Handle<PotionIngredientData> PotionIn(const Ref<IIngredient>& ingredient) {
    return ingredient ? ingredient->GetData<PotionIngredientData>() : nullptr;
  }
  // Until the last bite or sip its record has it whole: if the game dies meanwhile, the doll still has it tomorrow.
  void KeepWhole(bool isKept) const {
    if (const Ref<ObjectProxy> placeholder = _root ? PlaceholderOf(*_root) : nullptr) placeholder->KeepData(isKept);
  }

  void Tell(void (SpecialConsumableBehaviour::*what)()) const {
    if (!_root) return;
    for (const auto& part : _root->GetAllBelow<SpecialConsumableBehaviour>()) (part.Get()->*what)();
  }

  Ref<SceneObject> _root;
  Handle<PotionIngredientData> _potion;

 private:
  std::vector<Tag> _tags;
  ConsumableAnimationType _animation;
};

// What lies on food and is none: a doll on the cake, a ball, a trophy. It no longer does, and is still in the air.
void TakeOffWhatIsNoFood(const IAttachment& food, std::vector<Ref<SceneObject>>& taken) {
  for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(food, false)) {
    const auto is = [&](const Tag& tag) { return HasTag(*above->Root(), tag); };
    if ((is(PropTags::Food) || is(PropTags::CakeTopper)) && !is(PropTags::Indestructible)) {
      TakeOffWhatIsNoFood(*above, taken);
      continue;
    }
    taken.push_back(above->Root());
    TakeOffThing(*above);
  }
}

// How high it stands with all that is on it, in metres.
float StackHeight(const IAttachment& food) {
  const float foot = food.Root()->Position().y;
  float height = 0;
  for (const Ref<IAttachment>& top : AttachmentsExtensions::GetEndNodes(food))
    if (const auto shape = top->Root()->GetComponent<Collider>())
      height = std::max(height, shape->WorldBounds().Center.y + shape->WorldBounds().Extents.y - foot);
  return height;
}

// Gone when it has been drunk: a bottle, a potion.
class DrinkConsumable : public Meal {
 public:
  using Meal::Meal;
  bool PersistsAfterConsumption() const override { return false; }
  void OnConsumptionStarted() override {
    Meal::OnConsumptionStarted();
    KeepWhole(true);
  }
  void OnConsumptionEnded() override {
    Meal::OnConsumptionEnded();
    const Ref<SceneObject> root = std::exchange(_root, {});
    const auto destruction = CoreServices::Get<IDestructionService>();
    if (root && destruction) destruction->HandleStackDestruction(*root);
  }
};

// Its effect is asked for when the bottle is gone.
class PotionConsumable : public DrinkConsumable {
 public:
  explicit PotionConsumable(IAttachment& bottle) : DrinkConsumable(bottle) {
    const auto provider = bottle.Root()->GetComponent<IIngredientProvider>();
    if (provider) _potion = PotionIn(provider->GetIngredient());
  }
  std::string NextState() const override { return "CharacterPotionEffectState"; }
};

// Gets smaller with each bite, and is gone with its toppings.
class FoodConsumable : public DrinkConsumable {
 public:
  explicit FoodConsumable(IAttachment& thing) : DrinkConsumable(thing), _thing(thing) {}
  std::span<const int> EatingReactionTypes() const override {
    static constexpr int Food[] = {0, 1};
    return Food;
  }
  void OnConsumptionStarted() override {
    std::vector<Ref<SceneObject>> saved;
    TakeOffWhatIsNoFood(*_thing, saved);
    const float stack = StackHeight(*_thing);
    for (const Ref<Collider>& collider : _root->GetAllBelow<Collider>()) collider->SetEnabled(false);
    DropThings(saved, true);  // not onto the cake again
    DrinkConsumable::OnConsumptionStarted();
    constexpr float Squash = 0.15f, Tallest = 0.4f;
    const float pressed = std::min(Tallest / std::max(stack, Tallest), 1.0f);  // a tower would hide the face
    _size = _root->LocalScale() * Vec3{1, pressed, 1};
    Shrink(1, Squash);
  }
  void OnReachedMouth() override {
    static constexpr float Left[] = {0.72f, 0.42f, 0.01f};
    constexpr float Bite = 0.1f;
    if (_taken == std::size(Left)) return;
    if (_taken == 0) Tell(&SpecialConsumableBehaviour::OnBitten);
    Shrink(Left[_taken++], Bite);
  }
  void OnConsumptionEnded() override {
    _bites.Stop();
    DrinkConsumable::OnConsumptionEnded();
  }

 private:
  void Shrink(float left, float seconds) {
    _bites.Stop();
    _bites = Tweens::Scale(_root, _size * left, seconds);
    _bites.With(Ease::Linear);
  }

  Ref<IAttachment> _thing;
  Vec3 _size;
  size_t _taken = 0;  // bites
  Tween _bites;
};

// Empty at the end, and still in the hand. A potion in the tea acts like one from its bottle.
class DrinkingVesselConsumable : public Meal {
 public:
  explicit DrinkingVesselConsumable(IAttachment& cup) : Meal(cup) {
    const auto vessel = cup.Root()->GetBelow<ILiquidVessel>();
    if (!vessel) return;
    for (const LiquidLayer& layer : vessel->Liquids()) {  // the newest first
      const Handle<PotionIngredientData> magic = PotionIn(layer.Liquid.Ingredient);
      if (magic && magic->Effect().MinDuration() > 0 && !_potion) _potion = magic;  // a mushroom alone does nothing
    }
  }
  bool PersistsAfterConsumption() const override { return true; }
  std::string NextState() const override { return _potion ? "CharacterPotionEffectState" : Meal::NextState(); }
  void OnConsumptionStarted() override {
    Meal::OnConsumptionStarted();
    KeepWhole(true);
    TipLiquid(true);
  }
  void OnReachedMouth() override {
    const auto vessel = _root ? _root->GetBelow<ILiquidVessel>() : nullptr;
    if (vessel) vessel->Drain(1);
  }
  void OnConsumptionEnded() override {
    TipLiquid(false);
    KeepWhole(false);
    Meal::OnConsumptionEnded();
  }

 private:
  void TipLiquid(bool isTipped) const {
    const auto liquid = _root ? _root->GetBelow<LiquidRenderer>() : nullptr;
    if (liquid) liquid->SetLocalGravity(isTipped);
  }
};

// The doll spoons it up.
class ServingBowlConsumable : public Meal {
 public:
  using Meal::Meal;
  bool PersistsAfterConsumption() const override { return true; }
  void OnConsumptionStarted() override {
    if (const auto bowl = Bowl()) bowl->OnConsumptionStarted();
  }
  void OnConsumptionEnded() override {
    if (const auto bowl = Bowl()) bowl->OnConsumptionEnded();
  }

 private:
  Ref<IServing> Bowl() const { return _root ? _root->GetBelow<IServing>() : nullptr; }
};

Ref<SceneObject> s_told;  // that it lacks something: asked in each frame, told once
const SessionReset s_toldReset([] { s_told = {}; });

std::span<const Ref<IAnchor>> AnchorsOf(const IAttachment& plate) {
  const Ref<SceneObject> root = plate.Root();
  const auto behaviour = root ? root->GetComponent<ContainerConsumableBehaviour>() : nullptr;
  if (behaviour) return behaviour->Anchors();
  if (std::exchange(s_told, root) != root)
    Log::Error("No ContainerConsumableBehaviour on the attachment; consumable behaviour may be incomplete.", root);
  return {};
}

// All that lies on a plate is eaten at once; the plate stays.
class ContainerConsumable : public Meal {
 public:
  explicit ContainerConsumable(IAttachment& plate) : Meal(plate) {
    for (const Ref<IAnchor>& anchor : AnchorsOf(plate))
      for (const Ref<IAttachment>& thing : anchor ? anchor->Attachments() : std::vector<Ref<IAttachment>>())
        if (Consumables::IsReady(*thing)) _contents.push_back(Consumables::Make(*thing));
    if (_contents.empty()) return;
    const std::span<const Tag> first = _contents.front()->ConsumableTags();
    _taste.assign(first.begin(), first.end());
  }
  bool PersistsAfterConsumption() const override { return true; }
  std::span<const Tag> ConsumableTags() const override { return _taste; }
  void OnConsumptionStarted() override {
    for (const auto& content : _contents) content->OnConsumptionStarted();
  }
  void OnReachedMouth() override {
    for (const auto& content : _contents) content->OnReachedMouth();
  }
  void OnConsumptionEnded() override {
    for (const auto& content : std::exchange(_contents, {})) {
      if (!content->PersistsAfterConsumption() && content->Root()) TakeOffThing(*content->Root());
      content->OnConsumptionEnded();
    }
  }

 private:
  std::vector<std::shared_ptr<IConsumable>> _contents;
  std::vector<Tag> _taste;  // of what lay on it first
};

template <class T>
std::shared_ptr<IConsumable> MakeMeal(IAttachment& thing) {
  return std::make_shared<T>(thing);
}

struct ConsumableKind {
  Tag Kind;
  ConsumableAnimationType Animation;
  std::shared_ptr<IConsumable> (*Make)(IAttachment&);
};
const ConsumableKind* KindOf(const IAttachment& thing) {
  using enum ConsumableAnimationType;
  static const ConsumableKind Kinds[] = {
      {PropTags::Food, Eating, &MakeMeal<FoodConsumable>},
      {PropTags::Drink, Drinking, &MakeMeal<DrinkConsumable>},
      {PropTags::DrinkingVessel, Drinking, &MakeMeal<DrinkingVesselConsumable>},
      {PropTags::ServingBowl, TwoHandedEating, &MakeMeal<ServingBowlConsumable>},
      {PropTags::ContainerConsumable, Eating, &MakeMeal<ContainerConsumable>},
      {PropTags::Potion, Shaking, &MakeMeal<PotionConsumable>},
  };
  const std::vector<Tag>& tags = AttachmentsExtensions::GetTags(thing);
  const auto found =
      std::ranges::find_if(Kinds, [&](const ConsumableKind& kind) { return std::ranges::count(tags, kind.Kind) > 0; });
  if (found != std::end(Kinds)) return found;
  const bool hasLostItsTags = tags.empty() && thing.Root() && thing.Root()->GetComponent<IIngredientProvider>();
  return hasLostItsTags ? &Kinds[0] : nullptr;
}

bool CarriesSomethingReady(const IAttachment& plate) {
  return std::ranges::any_of(AnchorsOf(plate), [](const Ref<IAnchor>& anchor) {
    if (!anchor) return false;
    // Asks for no memory, as a plate that hovers is asked in each frame.
    const SceneObject& place = *anchor->Root();
    for (int i = 0; i < place.ChildCount(); ++i) {
      const Ref<IAttachment> held = AttachmentsExtensions::GetChildAttachment(place.Child(i));
      if (held && held->CurrentAnchor() == anchor && Consumables::IsReady(*held)) return true;
    }
    return false;
  });
}
}  // namespace

std::optional<ConsumableAnimationType> Consumables::AnimationOf(const IAttachment& thing) {
  const ConsumableKind* kind = KindOf(thing);
  return kind ? std::optional(kind->Animation) : std::nullopt;
}

bool Consumables::IsReady(const IAttachment& thing) {
  const ConsumableKind* kind = KindOf(thing);
  if (!kind) return false;
  if (kind->Kind == PropTags::DrinkingVessel) {
    const auto vessel = thing.Root()->GetBelow<ILiquidVessel>();
    return vessel && vessel->FillAmount() > 0;
  }
  if (kind->Kind == PropTags::ServingBowl) {
    const auto bowl = thing.Root()->GetBelow<IServing>();
    return bowl && bowl->IsFilled();
  }
  return kind->Kind != PropTags::ContainerConsumable || CarriesSomethingReady(thing);
}

std::shared_ptr<IConsumable> Consumables::Make(IAttachment& thing) {
  if (AttachmentsExtensions::GetTags(thing).empty())
    Log::Error(
        "ConsumableGenerator failed to generate a valid IConsumable.  Check the object's tags.  Treating the item as "
        "food.",
        thing.Root());
  const ConsumableKind* kind = KindOf(thing);
  return kind ? kind->Make(thing) : MakeMeal<FoodConsumable>(thing);
}
