#pragma once
// CustomizationState: a step in which cells of a tray go onto the garment, tapped or pulled: dyes, prints, stickers. It
// says where there is room for one, and what becomes of a choice.
#include <functional>

#include "game/designer/stage.h"
#include "game/designer/steps/tray_state.h"
#include "game/designer/widgets/customization_tray.h"
#include "physics/physics.h"

class CustomizationState : public ClothingDesignerTrayState {
 protected:
  using Cell = ClothingDesignerCarousel::Cell;
  using Places = ClothingDesignerParticleEffect::Places;
  using Receiver = ClothingDesignerCustomizationTray::Receiver;

  CustomizationState(const char* name, ClothingDesignerContext& context, Ref<ClothingDesignerCustomizationTray> tray)
      : ClothingDesignerTrayState(name, context), _choices(tray) {}

  virtual void OnSelected(Cell cell) = 0;  // tapped, while there is a garment
  virtual void OnConfirmed(bool isErased) = 0;
  virtual Receiver FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell, const RayHit& cloth) = 0;
  virtual Places FreePlaces() const = 0;   // on the garment that there is
  virtual bool IsSomethingOn() const = 0;  // perhaps from an earlier visit

  Ref<ClothingDesignerTray> Tray() const override { return _choices; }
  void OnTrayShowing() override;
  void OnTrayShown() override;
  void OnTrayHiding() override;
  bool HasChosen() const override { return ClothingDesignerTrayState::HasChosen() || IsSomethingOn(); }
  void ShowHands() override { ShowHand(std::exchange(_isFirstHand, false)); }  // the first one at once
  std::optional<Vec3> HandTarget() const override;

 private:
  Receiver FindNear(const ClothingDesignerCarouselCellBehaviour& cell, Vec2 finger);  // sleeves and legs are small
  void OnTapped(Cell cell);
  void OnChosen(bool, bool isErased) { OnConfirmed(isErased); }

  Ref<ClothingDesignerCustomizationTray> _choices;
  bool _isFirstHand = true;
};
