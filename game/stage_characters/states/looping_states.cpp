// A doll in a place that keeps it busy: it sleeps in a bed, dances on a dance floor.
#include "game/interaction/attachments/attachment_animation.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "object/type.h"

class CharacterLoopingInteractionState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    if (Rig()) Rig()->DetachAll();
  }
  CharacterInteractions Allows() const override { return {}; }
};

// The same with free hands, on a place that holds what the doll stands on.
class CharacterLoopingHandsFreeState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    _anchor = Handler().CurrentIndirectAnchor();
    if (const auto animation = Handler().GetAttachmentAnimation()) animation->Attached(Handler().Attachment(), _anchor);
  }
  void Exit() override {
    const Ref<IAnchor> seat = Handler().CurrentAnchor();
    if (const auto animation = Handler().GetAttachmentAnimation()) {
      animation->Detached(Handler().Attachment(), _anchor);
      if (seat && _anchor) animation->Attached(Handler().Attachment(), seat);  // it sits again on what it danced on
    }
    _anchor = {};
    CharacterRootState::Exit();
  }
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 private:
  Ref<IAnchor> _anchor;
};

TYPE(CharacterLoopingInteractionState, "Vantor.VIX.Characters.Controller.States.CharacterLoopingInteractionState") {}
TYPE(CharacterLoopingHandsFreeState, "Vantor.VIX.Characters.Controller.States.CharacterLoopingHandsFreeState") {}
