#include "game/designer/steps/customization_state.h"

#include <algorithm>

#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/ui/pointer/around_finger.h"

void CustomizationState::OnTrayShowing() {
  if (!_choices) return;
  _choices->Selected.Add(this, &CustomizationState::OnTapped);
  _choices->Confirmed.Add(this, &CustomizationState::OnChosen);
  _choices->FindReceiver = [this](const auto& cell, Vec2 finger) { return FindNear(cell, finger); };
}

CustomizationState::Receiver CustomizationState::FindNear(const ClothingDesignerCarouselCellBehaviour& cell,
                                                          Vec2 finger) {
  if (!Context.ClothingBuilder) return nullptr;
  const auto findAt = [&](Vec2 place) -> Receiver {
    const RayHit cloth = Context.ClothingBuilder->Touch(Context.CameraHandler->FingerRay(place));
    return cloth ? FindReceiver(cell, cloth) : nullptr;
  };
  Receiver found = findAt(finger);
  for (const float millimetres : {2.0f, 4.0f})
    for (const Vec2& beside : AroundFinger(finger, millimetres))
      if (!found) found = findAt(beside);
  return found;
}

void CustomizationState::OnTrayShown() {
  ClothingDesignerTrayState::OnTrayShown();
  Context.Sparkles->Hint([this] { return Context.ClothingBuilder ? FreePlaces() : Places(); });
}

void CustomizationState::OnTrayHiding() {
  Context.Sparkles->Hint(nullptr);
  if (!_choices) return;
  _choices->Selected.Remove(this, &CustomizationState::OnTapped);
  _choices->Confirmed.Remove(this, &CustomizationState::OnChosen);
  _choices->FindReceiver = nullptr;
}

void CustomizationState::OnTapped(Cell cell) {
  if (Context.ClothingBuilder) OnSelected(cell);
}

std::optional<Vec3> CustomizationState::HandTarget() const {
  Places places = Context.ClothingBuilder ? FreePlaces() : Places();
  std::erase(places, std::nullopt);
  return places.empty() ? std::nullopt : places.front();
}
