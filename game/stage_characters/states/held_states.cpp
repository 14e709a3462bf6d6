// A doll in the child's hand: it dangles, shows how it would sit, and lands.
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_root_state.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

class CharacterDraggingState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    ResetDragAndDropAnimatorTriggers();
    if (!Animators()) return;
    Animators()->SetFloat("Attached", 0);
    Animators()->SetTrigger("DragStart");
  }
  CharacterInteractions Allows() const override { return {}; }
};

class CharacterAttachPreviewState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    ResetDragAndDropAnimatorTriggers();
    if (Animators()) Animators()->SetTrigger("AttachPreviewStart");
  }
  CharacterInteractions Allows() const override { return {.AnimateHeldItem = true}; }
};

class CharacterDroppingState : public CharacterRootState {
 public:
  void Enter() override {
    CharacterRootState::Enter();
    ResetDragAndDropAnimatorTriggers();
  }
  void Exit() override {
    if (Animators()) Animators()->SetTrigger("DropStart");  // its feet touch the ground
    CharacterRootState::Exit();
  }
  CharacterInteractions Allows() const override { return {.AnimateHeldItem = true}; }
};

TYPE(CharacterDraggingState, "Vantor.VIX.Characters.Controller.States.CharacterDraggingState") {}
TYPE(CharacterAttachPreviewState, "Vantor.VIX.Characters.Controller.States.CharacterAttachPreviewState") {}
TYPE(CharacterDroppingState, "Vantor.VIX.Characters.Controller.States.CharacterDroppingState") {}
