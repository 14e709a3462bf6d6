// CharacterHoldingAnimationState: a doll plays with the toy in its hand: it sweeps, reads, sings. What that looks like
// the toy's tags say (dolls/hands/Toys). After some songs, or when a trophy has been lifted, the doll just holds it; a
// tap, and it begins again.
#include "game/scene/tags/tag.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "object/type.h"

TAG_SET(ToyTags, Guitar);  // for data

class CharacterHoldingAnimationState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _hasBegun = false;
    Hear(&CharacterAnimatorEvents::AnimatedToIdleHolding, [this] { Rest(); });
  }
  std::string Update() override {
    if (!Rig() || !Rig()->IsHoldingAnimatedItem()) return Handler().ProcessAnchorsForState();
    if (!_hasBegun && Landed() == 1) Begin();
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
    Rig()->IdleToAnimated();
    Rig()->SetLookAtEnabled(false);
  }
  void Rest() {
    if (!Rig()) return;
    Rig()->AnimatedToIdle();
    Rig()->SetLookAtEnabled(!Handler().IsSeated());
  }

  bool _hasBegun = false;
};

TYPE(CharacterHoldingAnimationState, "Vantor.VIX.Characters.Controller.States.CharacterHoldingAnimationState") {}
