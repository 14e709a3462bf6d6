// CharacterHoldingAnimationState: a doll plays with the toy in its hand: it sweeps, reads, sings. What that looks like
// the toy's tags say (dolls/ToyAnimations). After a trophy has been lifted the doll just holds it; a tap, and it lifts
// it once more.
#include "animation/animator.h"
#include "game/characters/character_instance.h"
#include "game/scene/tags/tag.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "object/type.h"

TAG_SET(ToyTags, Guitar);  // for data

class CharacterHoldingAnimationState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _hasBegun = false;
    if (const auto event = RestEvent()) event->Invoked.Add(this, &CharacterHoldingAnimationState::OnRests);
  }
  std::string Update() override {
    if (!Rig() || !Rig()->IsHoldingAnimatedItem()) return Handler().ProcessAnchorsForState();
    if (!_hasBegun && !IsInTheAir()) Begin();
    return Name();
  }
  void Exit() override {
    if (const auto event = RestEvent()) event->Invoked.Remove(this, &CharacterHoldingAnimationState::OnRests);
    if (Rig()) {
      Rig()->AnimatedToIdle();
      Rig()->SetLookAtEnabled(false);
    }
    CharacterRootState::Exit();
  }
  void OnClicked() override {
    if (_hasBegun) Begin();
  }
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 private:
  Handle<ScriptableAnimatorStateEvent> RestEvent() const {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    return events ? events->AnimatedToIdleHolding : Handle<ScriptableAnimatorStateEvent>();
  }
  // It lands first.
  bool IsInTheAir() const {
    const Ref<ICharacterInstance> character = Handler().CharacterInstance();
    const Ref<Animator> body = character ? character->GetAnimator() : nullptr;
    const StateInfo state = body ? body->CurrentState(0) : StateInfo();
    return state.Is("Drag") || state.Is("Drop");
  }
  void Begin() {
    _hasBegun = true;
    Rig()->IdleToAnimated();
    Rig()->SetLookAtEnabled(false);
  }
  void OnRests(const AnimatorStateEventArgs& arguments) {
    if (!IsOwnBody(arguments.Animator) || !Rig()) return;
    Rig()->AnimatedToIdle();
    Rig()->SetLookAtEnabled(!Handler().CurrentAnchor());
  }

  bool _hasBegun = false;
};

TYPE(CharacterHoldingAnimationState, "Vantor.VIX.Characters.Controller.States.CharacterHoldingAnimationState") {}
