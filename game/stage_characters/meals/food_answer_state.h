#pragma once
// FoodAnswerState: base of the states in which a doll shows what a meal was like. Whatever it was given meanwhile comes
// next.
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/meals/doll_meals.h"

class FoodAnswerState : public ActingState {
 public:
  CharacterInteractions Allows() const override { return {.HoldItems = true}; }

 protected:
  Ref<DollMeals> Meals() const { return Handler().GetComponent<DollMeals>(); }
  std::string Next() override {
    if (Meals() && Meals()->HoldsRefused()) return "CharacterVeganState";
    return Meals() && Meals()->StartNext() ? Handler().StateName() : Handler().ProcessAnchorsForState();
  }
};
