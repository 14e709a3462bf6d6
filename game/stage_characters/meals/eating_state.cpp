// CharacterEatingState: a doll eats or drinks what is in its hand, until its animation says that it has done. Whatever
// else ends the state, the meal ends with it.
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/doll_meals.h"
#include "object/type.h"
#include "render/particles/particles.h"

class CharacterEatingState : public ActingState {
 public:
  void Enter() override {
    ActingState::Enter();
    const std::shared_ptr<IConsumable> meal = Meal();
    if (!meal) return;
    _nextState = meal->NextState();
    Act("Eat", &CharacterAnimatorEvents::EatingComplete, {.While = "IsEating"});
    Hear(&CharacterAnimatorEvents::ConsumableReachMouth, [this] {
      const std::shared_ptr<IConsumable> eaten = Meal();
      if (!eaten) return;
      eaten->OnReachedMouth();
      Crumble(*eaten);
    });
  }
  std::string Update() override {
    return Meal() ? ActingState::Update() : Handler().ProcessAnchorsForState();  // somebody has taken it
  }
  void Exit() override {
    if (Handler().Crumbs()) Handler().Crumbs()->Stop();
    if (Meals()) Meals()->End();
    ActingState::Exit();
  }
  CharacterInteractions Allows() const override { return {.HoldItems = true}; }  // with a free hand

 private:
  Ref<DollMeals> Meals() const { return Handler().GetComponent<DollMeals>(); }
  std::shared_ptr<IConsumable> Meal() const { return Meals() ? Meals()->Current() : nullptr; }
  std::string Next() override {
    Handler().ChangeState(_nextState);  // no doll may have it
    return Handler().StateName();
  }
  // They have the colours of the food's inside: all red ones would look like blood.
  void Crumble(const IConsumable& meal) const {
    const Ref<ParticleSystem> crumbs = Handler().Crumbs();
    const bool isBitten = meal.AnimationType() == ConsumableAnimationType::Eating ||
                          meal.AnimationType() == ConsumableAnimationType::TwoHandedEating;
    const Ref<SceneObject> root = meal.Root();  // none: it was thrown away in this moment
    if (!crumbs || !isBitten || !root) return;
    constexpr Color Crust{0.89f, 0.67f, 0.4f, 1}, Inside{1, 0.96f, 0.82f, 1};
    const auto food = root->GetBelow<IIngredientProvider>();
    const auto bowl = root->GetBelow<IServing>();
    Ref<IIngredient> ingredient = food ? food->GetIngredient() : nullptr;
    if (!ingredient && bowl && !bowl->Ingredients().empty()) ingredient = bowl->Ingredients().front();
    const Color outside = ingredient ? ingredient->GetColor() : Crust;
    crumbs->StartColor = {ParticleColorMode::TwoColors, Mix(outside, Inside, 0.7f), Inside};
    crumbs->Play();
  }

  std::string _nextState;
};

TYPE(CharacterEatingState, "Vantor.VIX.Characters.Controller.States.CharacterEatingState") {}
