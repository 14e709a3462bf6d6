#pragma once
// Consumables: things as a doll eats or drinks them. What kind of food something is, its tags say; asking makes
// nothing. Whoever begins a meal makes an IConsumable, which lives as long as anybody still wants to know about it.
//
//   if (Consumables::IsReady(*apple)) ...                                   // each frame while it hovers
//   const std::shared_ptr<IConsumable> meal = Consumables::Make(*apple);    // once it is in the hand
//   meal->OnConsumptionStarted();
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "game/scene/tags/tag.h"
#include "object/object.h"

class IAttachment;
class IIngredient;
class PotionIngredientData;
class SceneObject;

enum class ConsumableAnimationType { Eating = 0, Drinking = 1, TwoHandedEating = 2, Shaking = 3 };

class IConsumable {
 public:
  virtual ~IConsumable() = default;
  virtual Ref<SceneObject> Root() const = 0;
  virtual bool PersistsAfterConsumption() const = 0;  // a cup does, an apple does not
  virtual ConsumableAnimationType AnimationType() const = 0;
  virtual std::span<const Tag> ConsumableTags() const = 0;  // also when it is eaten up
  virtual std::span<const int> EatingReactionTypes() const = 0;
  virtual Handle<PotionIngredientData> Potion() const { return {}; }  // what it does to who drinks it; most do nothing
  virtual std::string NextState() const { return "CharacterEatingReactionState"; }  // of the doll, when it has done
  int ChosenConsumableReaction = 0;                                                 // -1: none was played

  virtual void OnConsumptionStarted() = 0;
  virtual void OnReachedMouth() {}        // a bite, or the rim of a cup is at the lips
  virtual void OnConsumptionEnded() = 0;  // acts once
};

// A game event: somebody has eaten or drunk. Who speaks of it reads what it was, and how it was liked.
struct ConsumableGameEvent {
  const IConsumable& Consumable;
};

// On a bowl or another dish that shows itself how it is eaten up.
class IServing {
 public:
  virtual ~IServing() = default;
  virtual bool IsFilled() const = 0;
  virtual const std::vector<Ref<IIngredient>>& Ingredients() const = 0;
  virtual std::string ContentID() const = 0;                                                            // "StewPot"
  virtual void Serve(const std::string& contentID, std::span<const Ref<IIngredient>> ingredients) = 0;  // instead
  virtual void OnConsumptionStarted() = 0;
  virtual void OnConsumptionEnded() = 0;
};

namespace Consumables {
std::optional<ConsumableAnimationType> AnimationOf(const IAttachment& thing);  // none: nobody eats that
bool IsReady(const IAttachment& thing);                                        // there is something to eat or drink now
std::shared_ptr<IConsumable> Make(IAttachment& thing);
}  // namespace Consumables
