// What dolls make of things that happen around them: they laugh, shiver, or just look.
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/company_state.h"
#include "game/stage_characters/company/environment_reaction_event.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/type.h"

class EnvironmentReactionProcessor : public ICharacterEventProcessor {
  DESCRIBED;

 public:
  std::string CharacterState() const override { return _characterState; }
  bool ProcessEvent(IEventData& event, CharacterReactionHandler& doll) override {
    const auto* happened = dynamic_cast<const EnvironmentReactionEvent*>(&event);
    if (!happened || Time::Now() < _restsUntil) return false;
    if (happened->CharacterAnimation().empty() || !CharacterReactions::IsReactionAvailable()) return false;
    _characterState = happened->CharacterState();
    _restsUntil = Time::Now() + _cooldown;
    if (_characterState == "CharacterRotateState" || _characterState == "CharacterReactionState") {
      doll.ReactionAnimation = happened->CharacterAnimation();  // they begin it when the doll has turned
    } else if (const Ref<AnimatorHandler> animators = doll.Character().Animators()) {
      animators->SetTrigger(happened->CharacterAnimation());
    }
    return true;
  }

 private:
  float _cooldown = 2, _restsUntil = 0;  // seconds
  std::string _characterState;
};

// It looks there for a moment, no more.
class CharacterRotateState : public CompanyState {
 public:
  void Enter() override {
    CompanyState::Enter();
    Play(NameHash(Company().ReactionAnimation), &CharacterAnimatorEvents::ReactionComplete);
  }
};

class CharacterReactionState : public CharacterRotateState {
 public:
  void Enter() override {
    _reaction = CharacterReactions::Get();
    if (Animators()) Animators()->SetInt("ReactionType", int(_reaction));
    CharacterRotateState::Enter();
  }
  void Exit() override {
    CharacterReactions::Release(_reaction);
    CharacterRotateState::Exit();
  }

 private:
  CharacterReactions::ReactionType _reaction{};
};

TYPE(EnvironmentReactionProcessor, "Vantor.VIX.Characters.ReactableEvents.EnvironmentReactionProcessor") {
  type.Base<ICharacterEventProcessor>();
  type.Field("Cooldown", &EnvironmentReactionProcessor::_cooldown).NonNegative();
}
TYPE(CharacterRotateState, "Vantor.VIX.Characters.Controller.States.CharacterRotateState") {}
TYPE(CharacterReactionState, "Vantor.VIX.Characters.Controller.States.CharacterReactionState") {}
