#include "game/designer/designer.h"

#include <algorithm>

#include "animation/animator.h"
#include "game/characters/character_instance.h"

void ClothingDesignerState::Enter() {
  State::Enter();
  IsRevertRequested = false;
}

void ClothingDesignerState::Exit() {
  IsRevertRequested = false;
  State::Exit();
}

void ClothingDesignerState::HoldArmsAway(const ICharacterInstance& character) {
  const Ref<Animator> body = character.GetAnimator();
  if (body && body->LayerCount() > ClothingDesignerAdditiveLayerIndex)
    body->SetLayerWeight(ClothingDesignerAdditiveLayerIndex, ClothingDesignerAdditiveLayerTargerWeight);
}

void ExitState::Enter() {
  ClothingDesignerState::Enter();
  _action();
}

std::string ClothingDesigner::CurrentStateName() const {
  const Ref<IState> current = _machine.GetState();
  return current ? current->Name() : "";
}

bool ClothingDesigner::Move(int by) {
  const auto& steps = _machine.States();
  const auto current =
      std::ranges::find(steps, _machine.GetState().Get(), [](const auto& step) -> const IState* { return step.get(); });
  const ptrdiff_t goal = current - steps.begin() + by;
  if (current == steps.end() || goal < 0 || goal >= std::ssize(steps)) return false;
  const Ref<ClothingDesignerState> from = Ref<IState>(**current).As<ClothingDesignerState>(),
                                   to = Ref<IState>(*steps[goal]).As<ClothingDesignerState>();
  if (!from || !to) return false;
  from->NextState = to;
  from->IsRevertRequested = by < 0 && from->Name() == ClothingDesignerSteps::Templates;
  to->PreviousState = from;
  _machine.SetState(to->Name());
  return true;
}
