#include "game/designer/steps/decals_state.h"

#include "game/characters/editor/preview_rotator.h"
#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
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
    : ClothingDesignerTrayState(ClothingDesignerSteps::Decals, context),
      _tray(context.UI->GetBelow<ClothingDesignerDecalsUI>(Inactive::Include)) {}

void DecalsState::OnTrayShowing() {
  ShowFreePlaces(true);
  if (!_tray) return;
  _tray->SetDecals(Context.Data->Decals);
  _tray->Selected.Add(this, &DecalsState::OnDecalSelected);
  _tray->Confirmed.Add(this, &DecalsState::OnDecalConfirmed);
  _tray->FindReceiver = [this](const auto& cell, Vec2 finger) { return FindPlace(cell.ID(), finger); };
}

void DecalsState::OnTrayShown() {
  ClothingDesignerTrayState::OnTrayShown();
  Context.Sparkles->Hint([this] { return FreePlaces(); });
  if (std::exchange(_shouldSpin, false)) Context.UI->Rotator()->Spin();
}

void DecalsState::OnTrayHiding() {
  Context.Sparkles->Hint(nullptr);
  ShowFreePlaces(false);
  if (!_tray) return;
  _tray->Selected.Remove(this, &DecalsState::OnDecalSelected);
  _tray->Confirmed.Remove(this, &DecalsState::OnDecalConfirmed);
  _tray->FindReceiver = nullptr;
}

std::optional<Vec3> DecalsState::HandTarget() const {
  return Context.ClothingBuilder ? Context.ClothingBuilder->WhereIsDecal(0) : std::nullopt;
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

void DecalsState::OnDecalSelected(ClothingDesignerCarousel::Cell cell) {
  if (!Context.ClothingBuilder) return;
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const int slot = _cursor.Choose(builder.DecalCapacity(), IsEmptyChoice(cell->ID()),
                                  [&](int index) { return builder.IsDefaultDecal(index); });
  if (slot < 0) return;
  _shouldSpin = false;
  TurnTo(slot);
  Sew(slot, cell->ID());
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

void DecalsState::TurnTo(int slot) const {
  const std::optional<Vec3> place = Context.ClothingBuilder->WhereIsDecal(slot);
  if (place) Context.UI->Rotator()->TurnTowards(*place);
}

ClothingDesignerParticleEffect::Places DecalsState::FreePlaces() const {
  ClothingDesignerParticleEffect::Places places;
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  for (int slot = 0; builder && slot < builder->DecalCapacity(); ++slot)
    if (builder->IsDefaultDecal(slot)) places.push_back(builder->WhereIsDecal(slot));
  return places;
}

void DecalsState::OnDecalConfirmed(bool, bool isErased) {
  using Clip = ClothingDesignerAudioManager::ClipId;
  Context.AudioManager->PlayClip(isErased ? Clip::CustomizationRemoved : Clip::DecalApplied);
}

ClothingDesignerCustomizationTray::Receiver DecalsState::FindPlace(const std::string& id, Vec2 finger) const {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  const RayHit hit = builder ? builder->Touch(Context.CameraHandler->FingerRay(finger)) : RayHit();
  const int slot = hit ? builder->DecalSlotAt(hit.Uv) : -1;
  const ClothingDesignerDecal* worn = slot < 0 ? nullptr : builder->TryGetDecal(slot);
  if (!worn) return nullptr;
  return std::make_shared<GarmentPart>(
      slot, [=, this] { return Sew(slot, id); },
      [=, before = *worn] {
        if (builder) builder->SetDecal(slot, before);
      });
}
