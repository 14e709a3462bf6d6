#include "game/stage_characters/character_root_state.h"

#include <algorithm>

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

Ref<Animator> CharacterRootState::Body() const {
  const Ref<ICharacterInstance> character = Handler().CharacterInstance();
  return character ? character->GetAnimator() : Ref<Animator>();
}

float CharacterRootState::Landed() const {
  const StateInfo state = Body() ? Body()->CurrentState(0) : StateInfo();
  if (state.Is("Drag")) return 0;
  return state.Is("Drop") ? std::min(float(state.Time), 0.99f) : 1;
}

Handle<CharacterAnimatorEvents> CharacterRootState::Events() const { return Handler().AnimatorEvents(); }

// Animators report to all dolls, also to one that has been destroyed in this frame.
bool CharacterRootState::IsOwnBody(const Ref<Animator>& animator) const { return _handler && animator == Body(); }

void CharacterRootState::StopHearing() {
  for (const std::function<void()>& stop : std::exchange(_heard, {})) stop();
}

void CharacterRootState::Exit() {
  StopHearing();
  State::Exit();
}

// One that no transition has used would act much later.
void CharacterRootState::ResetDragAndDropAnimatorTriggers() {
  if (!Animators()) return;
  for (const char* trigger : {"AttachPreviewStart", "DragEnd", "DragStart", "DropStart"})
    Animators()->ResetTrigger(trigger);
}
