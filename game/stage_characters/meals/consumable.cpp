#include "game/stage_characters/meals/consumable.h"

#include <algorithm>

#include "animation/curve.h"
#include "animation/tween.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/prop_tags.h"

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

 protected:
  Ref<SceneObject> _root;

 private:
  std::vector<Tag> _tags;
  ConsumableAnimationType _animation;
};

// Gets smaller with each bite, and is gone with all that lies on it.
class FoodConsumable : public Meal {
 public:
  using Meal::Meal;
  bool PersistsAfterConsumption() const override { return false; }
  std::span<const int> EatingReactionTypes() const override {
    static constexpr int Food[] = {0, 1};
    return Food;
  }
  void OnConsumptionStarted() override {
    // Whatever happens now, no half-eaten apple is found tomorrow.
    if (const auto proxy = _root->GetAbove<ObjectProxy>()) proxy->SetIsPersistent(false);
    // Three bites, as the doll takes them.
    static const Curve Left{{{0.72f, 1}, {0.82f, 0.72f}, {1.42f, 0.72f}, {1.52f, 0.42f}, {2.1f, 0.42f}, {2.2f, 0.01f}}};
    const Ref<SceneObject> root = _root;
    const Vec3 whole = root->LocalScale();
    _bites = Tweens::Value(0.0f, MealLength, MealLength,
                           {root.Get(), [root, whole](float time) { root->SetLocalScale(whole * Left.At(time)); }});
    _bites.With(Ease::Linear).For(root);
  }
  void OnConsumptionEnded() override {
    _bites.Stop();
    const Ref<SceneObject> root = std::exchange(_root, {});
    const auto destruction = CoreServices::Get<IDestructionService>();
    if (root && destruction) destruction->HandleStackDestruction(*root);
  }

 private:
  static constexpr float MealLength = 2.5f;
  Tween _bites;
};

// Empty at the end, and still in the hand.
class DrinkingVesselConsumable : public Meal {
 public:
  using Meal::Meal;
  bool PersistsAfterConsumption() const override { return true; }
  void OnConsumptionStarted() override {}
  void OnReachedMouth() override {
    const auto vessel = _root ? _root->GetBelow<ILiquidVessel>() : nullptr;
    if (vessel) vessel->Drain(1);
  }
  void OnConsumptionEnded() override {}
};

struct ConsumableKind {
  Tag Kind;
  ConsumableAnimationType Animation;
};
const ConsumableKind* KindOf(const IAttachment& thing) {
  using enum ConsumableAnimationType;
  static const ConsumableKind Kinds[] = {
      {PropTags::Food, Eating}, {PropTags::Drink, Drinking}, {PropTags::DrinkingVessel, Drinking}};
  const std::vector<Tag>& tags = AttachmentsExtensions::GetTags(thing);
  const auto found =
      std::ranges::find_if(Kinds, [&](const ConsumableKind& kind) { return std::ranges::count(tags, kind.Kind) > 0; });
  return found == std::end(Kinds) ? nullptr : found;
}
}  // namespace

std::optional<ConsumableAnimationType> Consumables::AnimationOf(const IAttachment& thing) {
  const ConsumableKind* kind = KindOf(thing);
  return kind ? std::optional(kind->Animation) : std::nullopt;
}

bool Consumables::IsReady(const IAttachment& thing) {
  const ConsumableKind* kind = KindOf(thing);
  if (!kind || kind->Kind != PropTags::DrinkingVessel) return kind;
  const auto vessel = thing.Root()->GetBelow<ILiquidVessel>();
  return vessel && vessel->FillAmount() > 0;
}

std::shared_ptr<IConsumable> Consumables::Make(IAttachment& thing) {
  const ConsumableKind* kind = KindOf(thing);
  if (kind && kind->Kind == PropTags::DrinkingVessel) return std::make_shared<DrinkingVesselConsumable>(thing);
  return std::make_shared<FoodConsumable>(thing);
}
