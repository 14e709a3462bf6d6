#include "game/designer/designer_ui.h"

#include <algorithm>

#include "canvas/canvas_rect.h"
#include "canvas/graphic.h"
#include "game/characters/editor/preview_rotator.h"
#include "game/designer/widgets/frame.h"
#include "game/designer/widgets/tray.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"

TYPE(ClothingDesignerUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerUI") {
  type.Base<Component>();
  type.Field("CancelButton", &ClothingDesignerUI::_cancelButton);
  type.Field("ConfirmButton", &ClothingDesignerUI::_confirmButton);
  type.Field("ConfirmHint", &ClothingDesignerUI::_confirmHint);
  type.Field("HomeButton", &ClothingDesignerUI::_homeButton);
  type.Field("CharacterFrame", &ClothingDesignerUI::_characterFrame);
  type.Field("Rotator", &ClothingDesignerUI::_rotator);
  type.Field("SliderUI", &ClothingDesignerUI::_sliderUI);
}
TYPE(ClothingDesignerCharacterSliderUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerCharacterSliderUI") {
  type.Base<Component>();
  type.Field("ID", &ClothingDesignerCharacterSliderUI::_id);
  type.Field("Panel", &ClothingDesignerCharacterSliderUI::_panel);
  type.Event("Hidden", &ClothingDesignerCharacterSliderUI::Hidden);
  type.Event("Shown", &ClothingDesignerCharacterSliderUI::Shown);
}
TYPE(ClothingDesignerStepPips, "Vantor.VIX.ClothingDesigner.ClothingDesignerStepPips") {
  type.Base<Component>();
  type.Field("OnSprite", &ClothingDesignerStepPips::_onSprite);
  type.Field("OffSprite", &ClothingDesignerStepPips::_offSprite);
  type.Field("Template", &ClothingDesignerStepPips::_template);
}

void ClothingDesignerUI::OnWake() {
  _cancelButton->Released.Add(this, [this] { CancelButtonClicked(); });
  _confirmButton->Released.Add(this, &ClothingDesignerUI::OnConfirmButtonClicked);
  _homeButton->Released.Add(this, [this] { HomeButtonClicked(); });
}

void ClothingDesignerUI::OnConfirmButtonClicked() {
  if (const auto handler = _confirmOverride) return handler();
  ConfirmButtonClicked();
}

bool ClothingDesignerUI::IsCancelButtonActive() const { return _cancelButton->OwnObject().IsActive(); }
bool ClothingDesignerUI::IsConfirmButtonActive() const { return _confirmButton->OwnObject().IsActive(); }
bool ClothingDesignerUI::IsHomeButtonActive() const { return _homeButton->OwnObject().IsActive(); }
void ClothingDesignerUI::SetCancelButtonActive(bool isActive) { _cancelButton->OwnObject().SetActive(isActive); }
void ClothingDesignerUI::SetHomeButtonActive(bool isActive) { _homeButton->OwnObject().SetActive(isActive); }

void ClothingDesignerUI::SetConfirmButtonActive(bool isActive) {
  _confirmButton->OwnObject().SetActive(isActive);
  if (!isActive) SetConfirmHintActive(false);
}

void ClothingDesignerUI::SetConfirmHintActive(bool isActive) {
  if (!_confirmHint) return;
  if (!isActive) return _confirmHint->Deactivate(true);
  if (IsConfirmButtonActive()) _confirmHint->Activate();
}

void ClothingDesignerUI::SetRotationSliderActive(bool isActive) {
  _rotator->ToggleStatus(isActive);
  if (_sliderUI) isActive ? _sliderUI->Show() : _sliderUI->Hide();
}
void ClothingDesignerUI::ResetModelRotation() { _rotator->ResetRotation(); }

void ClothingDesignerUI::ResizeForVerticalTray(const ClothingDesignerTray& tray) {
  constexpr float Gaps = 28;
  _characterFrame->TargetOffsetMax = {-tray.GetComponent<CanvasRect>()->Size().x - tray.Overhang - Gaps, 0};
}
void ClothingDesignerUI::ResizeToFill() { _characterFrame->TargetOffsetMax = {}; }

// Below the doll, but never below "back": upright phones have little room for both.
void ClothingDesignerUI::OnLateUpdate() {
  CanvasRect& slider = CanvasRect::Of(_rotator->OwnObject());
  const CanvasRect& frame = CanvasRect::Of(_characterFrame->OwnObject());
  const float left = frame.Corners()[0].x, right = frame.Corners()[3].x;
  const float end = CanvasRect::Of(_cancelButton->OwnObject()).Corners()[3].x;
  const float unitsToEnd = (end - left) / (right - left) * frame.Size().x;
  const float place = std::max(unitsToEnd - (frame.Size().x - slider.Size().x) / 2, 0.0f);
  slider.SetAnchoredPosition({place, slider.AnchoredPosition().y});
}

void ClothingDesignerCharacterSliderUI::Show() {
  if (_panel) _panel->Show();
  Shown(this);
}
void ClothingDesignerCharacterSliderUI::Hide() {
  if (_panel) _panel->Hide();
  Hidden(this);
}

// ---- The pips ----

void ClothingDesignerStepPips::SetStepCount(int count) {
  for (const Ref<Image>& pip : _pips)
    if (pip) DestroyLater(pip->OwnObject());
  _pips.clear();
  for (int i = 0; i < count; ++i) {
    SceneObject& pip = Copy(_template->OwnObject(), {.Parent = OwnObject()});
    pip.SetActive(true);
    _pips.push_back(pip.GetComponent<Image>());
  }
  UpdatePips(0);
}

void ClothingDesignerStepPips::UpdatePips(int completed) {
  for (size_t i = 0; i < _pips.size(); ++i) _pips[i]->SetPicture(int(i) < completed ? _onSprite : _offSprite);
}
