// CharacterEatingReactionState: now and then a doll shows how it liked its meal. What it likes stands in its tastes,
// dolls/NAME/tastes.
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
    if (_isComplete) return;
    events->EatingReactionComplete->Invoked.Add(this, &CharacterEatingReactionState::OnComplete);
    if (Handler().FoodReactions())
      TagAnimations::ProcessTags(*Animators(), meal->ConsumableTags(), *Handler().FoodReactions());
    Animators()->SetBool("IsEating", true);
    Animators()->SetTrigger("EatReaction");
    meal->ChosenConsumableReaction = Animators()->GetInt("EatReactionType");
  }
  std::string Update() override { return _isComplete ? Handler().ProcessAnchorsForState() : Name(); }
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

  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isComplete = true;
  }

  bool _isComplete = false;
};

TYPE(CharacterEatingReactionState, "Vantor.VIX.Characters.Controller.States.CharacterEatingReactionState") {}
