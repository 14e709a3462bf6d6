// CharacterEatingState: a doll eats or drinks what is in its hand, until its animation says that it has done. Whatever
// else ends the state, the meal ends with it.
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"
#include "render/particles.h"

class CharacterEatingState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    const std::shared_ptr<IConsumable> meal = Hands() ? Hands()->CurrentConsumable() : nullptr;
    if (meal) _nextState = meal->NextState();
    _isComplete = !Animators() || !events || !events->EatingComplete;
    if (_isComplete) return;
    events->EatingComplete->Invoked.Add(this, &CharacterEatingState::OnComplete);
    if (events->ConsumableReachMouth)
      events->ConsumableReachMouth->Invoked.Add(this, &CharacterEatingState::OnReachedMouth);
    Animators()->SetBool("IsEating", true);
    Animators()->SetTrigger("Eat");
    if (meal) Crumble(*meal);
  }
  std::string Update() override {
    if (_isComplete) {
      Handler().ChangeState(_nextState);
      return Handler().StateName();
    }
    return Hands() && Hands()->CurrentConsumable() ? Name() : Handler().ProcessAnchorsForState();
  }
  void Exit() override {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    if (events && events->EatingComplete)
      events->EatingComplete->Invoked.Remove(this, &CharacterEatingState::OnComplete);
    if (events && events->ConsumableReachMouth)
      events->ConsumableReachMouth->Invoked.Remove(this, &CharacterEatingState::OnReachedMouth);
    if (Animators()) {
      Animators()->SetBool("IsEating", false);
      Animators()->ResetTrigger("Eat");
    }
    if (Handler().Crumbs()) Handler().Crumbs()->Stop();
    if (Hands()) Hands()->EndMeal();
    CharacterRootState::Exit();
  }
  CharacterInteractions Allows() const override { return {.HoldItems = true}; }  // with a free hand

 private:
  Ref<RigHandlerVIX> Hands() const { return Rig().As<RigHandlerVIX>(); }
  // They have the colour of the food.
  void Crumble(const IConsumable& meal) const {
    const Ref<ParticleSystem> crumbs = Handler().Crumbs();
    const bool isBitten = meal.AnimationType() == ConsumableAnimationType::Eating ||
                          meal.AnimationType() == ConsumableAnimationType::TwoHandedEating;
    if (!crumbs || !isBitten) return;
    constexpr Color Crust{0.89f, 0.67f, 0.4f, 1};
    const auto food = meal.Root()->GetBelow<IIngredientProvider>();
    const auto bowl = meal.Root()->GetBelow<IServing>();
    Ref<IIngredient> ingredient = food ? food->GetIngredient() : nullptr;
    if (!ingredient && bowl && !bowl->Ingredients().empty()) ingredient = bowl->Ingredients().front();
    crumbs->StartColor = ParticleColor::Of(ingredient ? ingredient->GetColor() : Crust);
    crumbs->Play();
  }
  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isComplete = true;
  }
  void OnReachedMouth(const AnimatorStateEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator) && Hands() && Hands()->CurrentConsumable())
      Hands()->CurrentConsumable()->OnReachedMouth();
  }

  bool _isComplete = false;
  std::string _nextState;
};

TYPE(CharacterEatingState, "Vantor.VIX.Characters.Controller.States.CharacterEatingState") {}
