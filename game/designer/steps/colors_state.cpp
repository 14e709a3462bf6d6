#include "game/designer/steps/colors_state.h"

#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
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
    : CustomizationState(ClothingDesignerSteps::Colors, context,
                         context.UI->GetBelow<ClothingDesignerColorsUI>(Inactive::Include)),
      _tray(Tray().As<ClothingDesignerColorsUI>()) {}

void ColorsState::OnTrayShowing() {
  CustomizationState::OnTrayShowing();
  if (!std::exchange(_didRotateModel, true)) Context.UI->ResetModelRotation();
  if (_tray) _tray->SetColors(Context.Data->ColorPalettes);
}

void ColorsState::OnSelected(Cell cell) {
  const ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const int slot = _cursor.Choose(int(builder.Colors().size()), IsEmptyChoice(cell->ID()),
                                  [&](int index) { return builder.IsDefaultColor(index); });
  if (slot >= 0) Dye(slot, cell->Data().Dye, builder.WhereIsColor(slot));
}

bool ColorsState::Dye(int slot, Color dye, std::optional<Vec3> place) const {
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const Color before = builder.GetColor(slot);
  if (dye.A > 0)
    builder.SetColor(slot, dye);
  else if (!builder.IsDefaultColor(slot))
    builder.SetDefaultColor(slot);
  if (builder.GetColor(slot) == before) return false;
  if (dye.A > 0) Context.Sparkles->Play(place);
  return true;
}

void ColorsState::OnConfirmed(bool isErased) {
  using Clip = ClothingDesignerAudioManager::ClipId;
  Context.AudioManager->PlayClip(isErased ? Clip::CustomizationRemoved : Clip::ColorApplied);
}

CustomizationState::Places ColorsState::FreePlaces() const {
  Places places;
  const ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  for (int slot = 0; slot < int(builder.Colors().size()); ++slot)
    if (builder.IsDefaultColor(slot)) places.push_back(builder.WhereIsColor(slot));
  return places;
}

bool ColorsState::IsSomethingOn() const {
  return Context.ClothingBuilder && Context.ClothingBuilder->HasNonDefaultColor();
}

CustomizationState::Receiver ColorsState::FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell,
                                                       const RayHit& cloth) {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  const int slot = builder->ColorSlotAt(cloth.Uv);
  if (slot < 0) return nullptr;
  return std::make_shared<GarmentPart>(
      slot, [=, this, dye = cell.Data().Dye] { return Dye(slot, dye, cloth.Point); },
      [=, before = builder->GetColor(slot)] {
        if (builder) builder->SetColor(slot, before);
      });
}
