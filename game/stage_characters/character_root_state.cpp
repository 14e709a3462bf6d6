#include "game/stage_characters/character_root_state.h"

#include "animation/animator.h"
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"

void CharacterRootState::Join(CharacterHandler& handler, std::string name) {
  _handler = handler;
  _name = std::move(name);
}

Ref<AnimatorHandler> CharacterRootState::Animators() const { return Handler().Animators(); }
Ref<RigHandler> CharacterRootState::Rig() const { return Handler().GetRigHandler(); }

bool CharacterRootState::IsOwnBody(const Ref<Animator>& animator) const {
  const Ref<ICharacterInstance> character = _handler ? _handler->CharacterInstance() : Ref<ICharacterInstance>();
  return character && animator == character->GetAnimator();
}

// One that no transition has used would act much later.
void CharacterRootState::ResetDragAndDropAnimatorTriggers() {
  if (!Animators()) return;
  for (const char* trigger : {"AttachPreviewStart", "DragEnd", "DragStart", "DropStart"})
    Animators()->ResetTrigger(trigger);
}
