// How a doll answers to food. Now and then CharacterEatingReactionState shows how it liked its meal; what it likes
// stands in its tastes, dolls/NAME/tastes. In CharacterDecliningState it shakes its head at an empty cup.
#include "game/core/services/game_event_dispatcher.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/food_answer_state.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/random.h"
#include "object/type.h"

// Lasts as long as the clip that "EatReactionType" names.
class TastingState : public FoodAnswerState {
 protected:
  void Show() { Act("EatReaction", &CharacterAnimatorEvents::EatingReactionComplete, {.While = "IsEating"}); }
};

class CharacterEatingReactionState : public TastingState {
 public:
  void Enter() override {
    TastingState::Enter();
    const std::shared_ptr<IConsumable> meal = Meals() ? Meals()->TakeLast() : nullptr;
    if (!meal) return;
    if (Animators() && Random::Unit() < Odds) {
      Choose(*meal);
      Show();
    }
    meal->ChosenConsumableReaction = IsActing() ? Animators()->GetInt("EatReactionType") : -1;
    GameEventDispatcher::DispatchEvent(ConsumableGameEvent{*meal});
  }

 private:
  static constexpr float Odds = 0.25f;

  // By its taste; one without tags tastes of nothing, and can turn out either way.
  void Choose(const IConsumable& meal) const {
    if (!meal.ConsumableTags().empty() && Handler().FoodReactions()) {
      TagAnimations::ProcessTags(*Animators(), meal.ConsumableTags(), *Handler().FoodReactions());
    } else {
      const std::span<const int> types = meal.EatingReactionTypes();
      Animators()->SetInt("EatReactionType", types[Random::Range(0, int(types.size()))]);
    }
  }
};

class CharacterDecliningState : public TastingState {
 public:
  void Enter() override {
    constexpr int ShakesHead = 4;
    TastingState::Enter();
    if (!Animators()) return;
    Animators()->SetInt("EatReactionType", ShakesHead);
    Show();
  }
  void OnOffered() override { Handler().ChangeState("CharacterIdleState"); }  // this time there may be something in it
  CharacterInteractions Allows() const override { return {.HoldItems = true, .BeHovered = true}; }
};

TYPE(CharacterEatingReactionState, "Vantor.VIX.Characters.Controller.States.CharacterEatingReactionState") {}
TYPE(CharacterDecliningState, "Vantor.VIX.Characters.Controller.States.CharacterDecliningState") {}
