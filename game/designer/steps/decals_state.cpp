#include "game/designer/steps/decals_state.h"

#include <algorithm>

#include "game/characters/editor/preview_rotator.h"
#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/steps/garment_part.h"
#include "object/type.h"

TYPE(ClothingDesignerDecalsUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerDecalsUI") {
  type.Base<ClothingDesignerCustomizationTray>();
}

void ClothingDesignerDecalsUI::SetDecals(const std::vector<ClothingDesignerDecal>& decals) {
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const ClothingDesignerDecal& decal : decals) cells.push_back({.ID = decal.ID, .Picture = decal.Picture});
  Fill(std::move(cells));
}

DecalsState::DecalsState(ClothingDesignerContext& context)
    : CustomizationState(ClothingDesignerSteps::Decals, context,
                         context.UI->GetBelow<ClothingDesignerDecalsUI>(Inactive::Include)),
      _tray(Tray().As<ClothingDesignerDecalsUI>()) {}

void DecalsState::OnTrayShowing() {
  CustomizationState::OnTrayShowing();
  ShowFreePlaces(true);
  if (_tray) _tray->SetDecals(Context.Data->Decals);
}

void DecalsState::ShowHands() {
  if (!std::exchange(_shouldSpin, false)) return ShowHand(false);
  Context.UI->Rotator()->GameRotationDone.Add(this, &DecalsState::OnSpun);
  Context.UI->Rotator()->Spin();
}

void DecalsState::OnSpun() {
  Context.UI->Rotator()->GameRotationDone.Remove(this, &DecalsState::OnSpun);
  ShowHand(true);
}

void DecalsState::OnTrayHiding() {
  Context.UI->Rotator()->GameRotationDone.Remove(this, &DecalsState::OnSpun);
  ShowFreePlaces(false);
  CustomizationState::OnTrayHiding();
}

void DecalsState::ShowFreePlaces(bool areShown) {
  if (!Context.ClothingBuilder || Context.Data->Decals.empty()) return;
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  for (int slot = 0; slot < builder.DecalCapacity(); ++slot) {
    if (!builder.IsDefaultDecal(slot)) continue;
    if (areShown)
      builder.SetDecal(slot, Context.Data->Decals.front());
    else
      builder.SetDecal(slot, {});
  }
}

void DecalsState::OnSelected(Cell cell) {
  const ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  _changed = _cursor.Choose(builder.DecalCapacity(), IsEmptyChoice(cell->ID()),
                            [&](int index) { return builder.IsDefaultDecal(index); });
  if (_changed >= 0) Sew(_changed, cell->ID());
}

bool DecalsState::Sew(int slot, const std::string& id) const {
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const ClothingDesignerDecal* worn = builder.TryGetDecal(slot);
  if (worn && worn->ID == id) return false;
  for (const ClothingDesignerDecal& decal : Context.Data->Decals)
    if (decal.ID == id) builder.SetDecal(slot, decal);
  if (!IsEmptyChoice(id)) Context.Sparkles->Play(builder.WhereIsDecal(slot));
  return true;
}

// The doll turns round for one on its back. Which side a sleeve's is on says the cloth, not the place.
void DecalsState::OnConfirmed(bool isErased) {
  constexpr float Before = 0.5f;
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  if (const auto place = builder ? builder->WhereIsDecal(_changed, Before) : std::nullopt)
    Context.UI->Rotator()->TurnTowards(*place);
  if (!isErased) _shouldSpin = false;
  using Clip = ClothingDesignerAudioManager::ClipId;
  Context.AudioManager->PlayClip(isErased ? Clip::CustomizationRemoved : Clip::DecalApplied);
}

CustomizationState::Places DecalsState::FreePlaces() const {
  Places places;
  const ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  for (int slot = 0; slot < builder.DecalCapacity(); ++slot)
    if (builder.IsDefaultDecal(slot)) places.push_back(builder.WhereIsDecal(slot));
  return places;
}

bool DecalsState::IsSomethingOn() const {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  return builder && std::ranges::any_of(builder->DecalsByIndex(),
                                        [](const auto& decal) { return !IsEmptyChoice(decal.second.ID); });
}

CustomizationState::Receiver DecalsState::FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell,
                                                       const RayHit& cloth) {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  const int slot = builder->DecalSlotAt(cloth.Uv);
  const ClothingDesignerDecal* worn = slot < 0 ? nullptr : builder->TryGetDecal(slot);
  if (!worn) return nullptr;
  return std::make_shared<GarmentPart>(
      slot, [=, this, id = cell.ID()] { return Sew(_changed = slot, id); },
      [=, before = *worn] {
        if (builder) builder->SetDecal(slot, before);
      });
}
