// CharacterHoldingAnimationState: a doll plays with the toy in its hand: it sweeps, reads, sings. What that looks like
// the toy's tags say (dolls/hands/Toys). After a song, or when a trophy has been lifted, the doll just holds it for a
// while; a tap, and it begins again at once.
#include "game/core/time/timer.h"
#include "game/scene/tags/tag.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "object/random.h"
#include "object/type.h"

TAG_SET(ToyTags, Guitar);  // for data

class CharacterHoldingAnimationState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _hasBegun = _isResting = false;
    Hear(&CharacterAnimatorEvents::AnimatedToIdleHolding, [this] { Rest(); });
  }
  std::string Update() override {
    if (!Rig() || !Rig()->IsHoldingAnimatedItem()) return Handler().ProcessAnchorsForState();
    if (!_hasBegun && Landed() == 1) Begin();
    if (_isResting) _rest.ManagedUpdate();
    if (_isResting && _rest.IsCompleted()) Begin();
    return Name();
  }
  void Exit() override {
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
  void Begin() {
    _hasBegun = true;
    _isResting = false;
    Rig()->IdleToAnimated();
    Rig()->SetLookAtEnabled(false);
  }
  void Rest() {
    if (!Rig()) return;
    Rig()->AnimatedToIdle();
    Rig()->SetLookAtEnabled(!Handler().IsSeated());
    _isResting = true;
    _rest.SetDuration(Random::Range(Handler().MinIdleBreakCooldown(), Handler().MaxIdleBreakCooldown()));
    _rest.Start();
  }

  bool _hasBegun = false, _isResting = false;
  Vantor::Timing::Timer _rest;
};

TYPE(CharacterHoldingAnimationState, "Vantor.VIX.Characters.Controller.States.CharacterHoldingAnimationState") {}
