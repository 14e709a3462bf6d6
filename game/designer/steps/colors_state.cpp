#include "game/designer/steps/colors_state.h"

#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "game/designer/steps/garment_part.h"
#include "object/type.h"

TYPE(ClothingDesignerColorsUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerColorsUI") {
  type.Base<ClothingDesignerCustomizationTray>();
}

void ClothingDesignerColorsUI::SetColors(const std::vector<ClothingDesignerColorPalette>& palettes) {
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const ClothingDesignerColorPalette& palette : palettes)
    for (const Color& color : palette.Colors) {
      const std::string id = IsEmptyChoice(palette.ID) ? palette.ID : ClothingDesignerCarouselCell::IdOf(color);
      cells.push_back({.ID = id, .Picture = palette.Picture, .Dye = color});
    }
  Fill(std::move(cells));
}

ColorsState::ColorsState(ClothingDesignerContext& context)
    : ClothingDesignerTrayState(ClothingDesignerSteps::Colors, context),
      _tray(context.UI->GetBelow<ClothingDesignerColorsUI>(Inactive::Include)) {}

void ColorsState::OnTrayShowing() {
  if (!std::exchange(_didRotateModel, true)) Context.UI->ResetModelRotation();
  if (!_tray) return;
  _tray->SetColors(Context.Data->ColorPalettes);
  _tray->Selected.Add(this, &ColorsState::OnColorSelected);
  _tray->Confirmed.Add(this, &ColorsState::OnColorConfirmed);
  _tray->FindReceiver = [this](const auto& cell, Vec2 finger) { return FindRegion(cell.Data().Dye, finger); };
}

void ColorsState::OnTrayHiding() {
  if (!_tray) return;
  _tray->Selected.Remove(this, &ColorsState::OnColorSelected);
  _tray->Confirmed.Remove(this, &ColorsState::OnColorConfirmed);
  _tray->FindReceiver = nullptr;
}

std::optional<Vec3> ColorsState::HandTarget() const {
  return Context.ClothingBuilder ? Context.ClothingBuilder->WhereIsColor(0) : std::nullopt;
}

void ColorsState::OnColorSelected(ClothingDesignerCarousel::Cell cell) {
  if (!Context.ClothingBuilder) return;
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const bool isEraser = IsEmptyChoice(cell->ID());
  const int slot =
      _cursor.Choose(int(builder.Colors().size()), isEraser, [&](int index) { return builder.IsDefaultColor(index); });
  if (slot >= 0) Dye(slot, cell->Data().Dye);
}

bool ColorsState::Dye(int slot, Color dye) const {
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const Color before = builder.GetColor(slot);
  if (dye.A > 0)
    builder.SetColor(slot, dye);
  else if (!builder.IsDefaultColor(slot))
    builder.SetDefaultColor(slot);
  if (builder.GetColor(slot) == before) return false;
  if (dye.A > 0) Context.Sparkles->Play(builder.WhereIsColor(slot));
  return true;
}

void ColorsState::OnColorConfirmed(bool, bool isErased) {
  using Clip = ClothingDesignerAudioManager::ClipId;
  Context.AudioManager->PlayClip(isErased ? Clip::CustomizationRemoved : Clip::ColorApplied);
}

ClothingDesignerCustomizationTray::Receiver ColorsState::FindRegion(Color dye, Vec2 finger) const {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  const RayHit hit = builder ? builder->Touch(Context.CameraHandler->FingerRay(finger)) : RayHit();
  const int slot = hit ? builder->ColorSlotAt(hit.Uv) : -1;
  if (slot < 0) return nullptr;
  return std::make_shared<GarmentPart>(
      slot, [=, this] { return Dye(slot, dye); },
      [=, before = builder->GetColor(slot)] {
        if (builder) builder->SetColor(slot, before);
      });
}
