#include "game/designer/steps/payoff_state.h"

#include "game/characters/character_instance.h"
#include "game/designer/designer_ui.h"
#include "game/designer/stage.h"
#include "game/visuals/animators/animator_handler.h"

PayoffState::PayoffState(ClothingDesignerContext& context)
    : ClothingDesignerState(ClothingDesignerSteps::Payoff, context) {
  _celebration.Completed.Add(this, &PayoffState::OnCelebrated);
}

void PayoffState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->ResizeToFill();
  Context.UI->ResetModelRotation();
  Context.CameraHandler->ZoomOut();
  if (Context.CharacterModel)
    if (const auto animators = Context.CharacterModel->Root()->GetComponent<AnimatorHandler>())
      animators->SetTrigger("ClothingDesignerPayoff");
  _celebration.Start();
}

void PayoffState::OnCelebrated() {
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(true);
}

void PayoffState::Exit() {
  _celebration.Stop();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  if (NextState && NextState->Name() == ClothingDesignerSteps::Decals) Context.CameraHandler->ZoomIn();
  ClothingDesignerState::Exit();
}
