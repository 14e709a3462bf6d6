// CharacterEatingReactionState: now and then a doll shows how it liked its meal. What it likes stands in its tastes,
// dolls/NAME/tastes.
#include "game/core/services/game_event_dispatcher.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/random.h"
#include "object/type.h"

class CharacterEatingReactionState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    const std::shared_ptr<IConsumable> meal = hands ? hands->TakeLastMeal() : nullptr;
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    _isComplete = !meal || !Animators() || !events || !events->EatingReactionComplete || Random::Unit() >= Odds;
    if (!_isComplete) {
      events->EatingReactionComplete->Invoked.Add(this, &CharacterEatingReactionState::OnComplete);
      Choose(*meal);
      Animators()->SetBool("IsEating", true);
      Animators()->SetTrigger("EatReaction");
    }
    if (!meal) return;
    meal->ChosenConsumableReaction = _isComplete ? -1 : Animators()->GetInt("EatReactionType");
    GameEventDispatcher::DispatchEvent(ConsumableGameEvent{*meal});
  }
  std::string Update() override {
    if (!_isComplete) return Name();
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    const bool isRefusing = hands && hands->HoldsRefused();  // what it was given while it ate
    return isRefusing ? "CharacterVeganState" : Handler().ProcessAnchorsForState();
  }
  void Exit() override {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    if (events && events->EatingReactionComplete)
      events->EatingReactionComplete->Invoked.Remove(this, &CharacterEatingReactionState::OnComplete);
    if (Animators()) {
      Animators()->SetBool("IsEating", false);
      Animators()->ResetTrigger("EatReaction");
    }
    CharacterRootState::Exit();
  }
  CharacterInteractions Allows() const override { return {.HoldItems = true}; }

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
  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isComplete = true;
  }

  bool _isComplete = false;
};

TYPE(CharacterEatingReactionState, "Vantor.VIX.Characters.Controller.States.CharacterEatingReactionState") {}
