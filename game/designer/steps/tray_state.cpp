#include "game/designer/steps/tray_state.h"

#include "game/designer/designer_ui.h"
#include "game/designer/widgets/hint_controller.h"
#include "game/designer/widgets/tray.h"

// A screen may do without.
Ref<HintController> ClothingDesignerTrayState::Hands() const { return Context.UI->GetBelow<HintController>(); }

void ClothingDesignerTrayState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  const Ref<ClothingDesignerTray> tray = Tray();
  if (tray) Context.UI->ResizeForVerticalTray(*tray);
  OnTrayShowing();
  if (!tray) return OnTrayShown();
  tray->Shown.Add(this, &ClothingDesignerTrayState::OnShown);
  tray->Chosen.Add(this, &ClothingDesignerTrayState::OnChosen);
  tray->Show();
}

void ClothingDesignerTrayState::OnShown() {
  Tray()->Shown.Remove(this, &ClothingDesignerTrayState::OnShown);
  OnTrayShown();
  ShowHands();
}

void ClothingDesignerTrayState::ShowHand(bool isAtOnce) {
  if (HasChosen() && Context.UI->IsConfirmButtonActive()) return ShowWayOn();
  if (const Ref<HintController> hands = Hands())
    hands->Show(
        *Tray(), [this] { return HandTarget(); }, isAtOnce);
}

void ClothingDesignerTrayState::ShowWayOn() { Context.UI->SetConfirmHintActive(true); }

void ClothingDesignerTrayState::OnChosen() {
  _hasChosen = true;
  if (const Ref<HintController> hands = Hands()) hands->Hide();
  ShowWayOn();
}

void ClothingDesignerTrayState::OnTrayShown() {
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(true);
}

void ClothingDesignerTrayState::Exit() {
  if (_isLeaving) return;
  _isLeaving = true;
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  if (const Ref<HintController> hands = Hands()) hands->Hide();
  OnTrayHiding();
  const Ref<ClothingDesignerTray> tray = Tray();
  if (!tray) return OnHidden();
  _isHiding = true;
  tray->Shown.Remove(this, &ClothingDesignerTrayState::OnShown);
  tray->Chosen.Remove(this, &ClothingDesignerTrayState::OnChosen);
  tray->Hidden.Add(this, &ClothingDesignerTrayState::OnHidden);
  tray->Hide();
}

void ClothingDesignerTrayState::OnHidden() {
  if (const Ref<ClothingDesignerTray> tray = Tray()) tray->Hidden.Remove(this, &ClothingDesignerTrayState::OnHidden);
  _isHiding = false;
  OnTrayHidden();
  TryLeave();
}

void ClothingDesignerTrayState::TryLeave() {
  if (!_isLeaving || _isHiding || !CanLeave()) return;
  _isLeaving = false;
  OnLeft();
  ClothingDesignerState::Exit();
}
