// How a doll answers to food. Now and then CharacterEatingReactionState shows how it liked its meal; what it likes
// stands in its tastes, dolls/NAME/tastes. In CharacterDecliningState it shakes its head at an empty cup.
#include "game/core/services/game_event_dispatcher.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/random.h"
#include "object/type.h"

// Lasts as long as the clip that "EatReactionType" names.
class FoodAnswerState : public CharacterRootState {
 public:
  std::string Update() override {
    if (!_isComplete) return Name();
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    if (hands && hands->HoldsRefused()) return "CharacterVeganState";  // what it was given meanwhile
    return hands && hands->EatNext() ? Handler().StateName() : Handler().ProcessAnchorsForState();
  }
  void Exit() override {
    if (const auto event = CompleteEvent()) event->Invoked.Remove(this, &FoodAnswerState::OnComplete);
    if (Animators()) {
      Animators()->SetBool("IsEating", false);
      Animators()->ResetTrigger("EatReaction");
    }
    _isComplete = true;
    CharacterRootState::Exit();
  }

 protected:
  bool CanShow() const { return Animators() && CompleteEvent(); }
  void Show() {
    _isComplete = false;
    CompleteEvent()->Invoked.Add(this, &FoodAnswerState::OnComplete);
    Animators()->SetBool("IsEating", true);
    Animators()->SetTrigger("EatReaction");
  }

 private:
  Handle<ScriptableAnimatorStateMachineEvent> CompleteEvent() const {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    return events ? events->EatingReactionComplete : Handle<ScriptableAnimatorStateMachineEvent>();
  }
  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isComplete = true;
  }

  bool _isComplete = true;
};

class CharacterEatingReactionState : public FoodAnswerState {
 public:
  void Enter() override {
    FoodAnswerState::Enter();
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    const std::shared_ptr<IConsumable> meal = hands ? hands->TakeLastMeal() : nullptr;
    if (!meal) return;
    const bool isShown = CanShow() && Random::Unit() < Odds;
    if (isShown) {
      Choose(*meal);
      Show();
    }
    meal->ChosenConsumableReaction = isShown ? Animators()->GetInt("EatReactionType") : -1;
    GameEventDispatcher::DispatchEvent(ConsumableGameEvent{*meal});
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
};

class CharacterDecliningState : public FoodAnswerState {
 public:
  void Enter() override {
    constexpr int ShakesHead = 4;
    FoodAnswerState::Enter();
    if (!CanShow()) return;
    Animators()->SetInt("EatReactionType", ShakesHead);
    Show();
  }
  void OnOffered() override { Handler().ChangeState("CharacterIdleState"); }  // this time there may be something in it
  CharacterInteractions Allows() const override { return {.HoldItems = true, .BeHovered = true}; }
};

TYPE(CharacterEatingReactionState, "Vantor.VIX.Characters.Controller.States.CharacterEatingReactionState") {}
TYPE(CharacterDecliningState, "Vantor.VIX.Characters.Controller.States.CharacterDecliningState") {}
