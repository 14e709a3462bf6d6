// A doll that is left alone: it stands or sits, and takes a break now and then.
#include "animation/animator.h"
#include "game/characters/character_instance.h"
#include "game/core/time/timer.h"
#include "game/core/values/shuffle_bag.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

namespace {
// Higher ones are breaks that clothes or places ask for; they stay as they are.
constexpr int NumIdleBreaks = 2;
constexpr NameHash IdleBreakType = "IdleBreakType";

Ref<Animator> BodyOf(const CharacterHandler& handler) {
  const Ref<ICharacterInstance> character = handler.CharacterInstance();
  return character ? character->GetAnimator() : Ref<Animator>();
}

bool HasOrdinaryBreaks(const CharacterHandler& handler) {
  const Ref<Animator> body = BodyOf(handler);
  return body && body->GetInt(IdleBreakType) < NumIdleBreaks;
}
}  // namespace

class CharacterIdleState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _idleTimer.SetDuration(Random::Range(Handler().MinIdleBreakCooldown(), Handler().MaxIdleBreakCooldown()));
    _idleTimer.Start();
    if (Rig() && !Handler().CurrentAnchor()) Rig()->SetLookAtEnabled(true);
  }
  std::string Update() override {
    if (Handler().CanGoToHoldingAnimationState()) return "CharacterHoldingAnimationState";
    if (Handler().CurrentProximityZone() && HasOrdinaryBreaks(Handler())) {
      _idleTimer.Start();
    } else {
      _idleTimer.ManagedUpdate();
    }
    return _idleTimer.IsCompleted() ? "CharacterIdleBreakState" : Name();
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

class CharacterIdleBreakState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _idleBreakComplete = true;
    if (!Rig() || !Rig()->IsHoldingAnything()) PlaySoloIdleBreak();
  }
  std::string Update() override { return _idleBreakComplete ? "CharacterIdleState" : Name(); }
  void Exit() override {
    CharacterRootState::Exit();
    if (const auto event = CompleteEvent()) event->Invoked.Remove(this, &CharacterIdleBreakState::OnComplete);
    if (!_idleBreakComplete && Animators()) Animators()->SetTrigger("InterruptReaction");
  }
  void OnOffered() override { Handler().ChangeState("CharacterIdleState"); }  // an apple is more interesting
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 private:
  Handle<ScriptableAnimatorStateMachineEvent> CompleteEvent() const {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    return events ? events->SoloIdleBreakComplete : Handle<ScriptableAnimatorStateMachineEvent>();
  }
  void PlaySoloIdleBreak() {
    if (!Animators()) return;
    Animators()->ResetTrigger("InterruptReaction");  // of a break that was over by itself
    if (const auto event = CompleteEvent(); event && BodyOf(Handler())) {
      event->Invoked.Add(this, &CharacterIdleBreakState::OnComplete);
      _idleBreakComplete = false;
    }
    if (HasOrdinaryBreaks(Handler())) Animators()->SetInt(IdleBreakType, _idleBreakType.GetNext());
    Animators()->SetTrigger("SoloIdleBreak");
  }
  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (!IsOwnBody(arguments.Animator)) return;
    CompleteEvent()->Invoked.Remove(this, &CharacterIdleBreakState::OnComplete);
    _idleBreakComplete = true;
  }

  bool _idleBreakComplete = true;
  ShuffleBag<int> _idleBreakType{{0, 1}};
};

TYPE(CharacterIdleState, "Vantor.VIX.Characters.Controller.States.CharacterIdleState") {}
TYPE(CharacterIdleBreakState, "Vantor.VIX.Characters.Controller.States.CharacterIdleBreakState") {}
