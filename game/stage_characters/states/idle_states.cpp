// A doll that is left alone: it stands or sits, and takes a break now and then.
#include "animation/animator.h"
#include "game/core/time/timer.h"
#include "game/core/values/shuffle_bag.h"
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

namespace {
// Higher ones are breaks that clothes or places ask for; they stay as they are.
constexpr int NumIdleBreaks = 2;
constexpr NameHash IdleBreakType = "IdleBreakType";

bool HasOrdinaryBreaks(const Ref<Animator>& body) { return body && body->GetInt(IdleBreakType) < NumIdleBreaks; }
}  // namespace

class CharacterIdleState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    const auto company = Handler().GetComponent<CharacterReactionHandler>();
    const float factor = company ? std::exchange(company->IdleTimeFactor, 1.0f) : 1;
    _idleTimer.SetDuration(factor * Random::Range(Handler().MinIdleBreakCooldown(), Handler().MaxIdleBreakCooldown()));
    _idleTimer.Start();
    if (Rig() && !Handler().IsSeated()) Rig()->SetLookAtEnabled(true);
  }
  std::string Update() override {
    if (Handler().CanGoToHoldingAnimationState()) return "CharacterHoldingAnimationState";
    if (Handler().CurrentProximityZone() && HasOrdinaryBreaks(Body())) {
      _idleTimer.Start();
    } else {
      _idleTimer.ManagedUpdate();
    }
    if (!_idleTimer.IsCompleted()) return Name();
    const auto company = Handler().GetComponent<CharacterReactionHandler>();
    return company && Conversation::Begin(*company) ? "CharacterConversationState" : "CharacterIdleBreakState";
  }
  void Exit() override {
    if (Rig()) Rig()->SetLookAtEnabled(false);
    CharacterRootState::Exit();
  }
  void OnClicked() override { Handler().ChangeState("CharacterIdleBreakState"); }  // a doll answers whoever taps it
  void OnOffered() override { _idleTimer.Start(); }                                // no yawn while it reaches out
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true,
            .HoldItems = true,
            .BeHovered = true,
            .PreviewReach = !Handler().CurrentProximityZone()};
  }

 private:
  Vantor::Timing::Timer _idleTimer;
};

class CharacterIdleBreakState : public ActingState {
 public:
  void Enter() override {
    ActingState::Enter();
    if (!Animators() || (Rig() && Rig()->IsHoldingAnything())) return;
    if (HasOrdinaryBreaks(Body())) Animators()->SetInt(IdleBreakType, _idleBreakType.GetNext());
    Act("SoloIdleBreak", &CharacterAnimatorEvents::SoloIdleBreakComplete, {.Interrupt = "InterruptReaction"});
  }
  void OnOffered() override { Handler().ChangeState("CharacterIdleState"); }  // an apple is more interesting
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 private:
  ShuffleBag<int> _idleBreakType{{0, 1}};
};

TYPE(CharacterIdleState, "Vantor.VIX.Characters.Controller.States.CharacterIdleState") {}
TYPE(CharacterIdleBreakState, "Vantor.VIX.Characters.Controller.States.CharacterIdleBreakState") {}
