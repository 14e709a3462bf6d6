#pragma once
// DecalsState: stickers are sewn onto the garment. Rings of stitches show where there is still room for one; they go
// with the step.
#include "game/designer/records.h"
#include "game/designer/stage.h"
#include "game/designer/steps/slot_cursor.h"
#include "game/designer/tray_state.h"
#include "game/designer/widgets/customization_tray.h"

class ClothingDesignerDecalsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  void SetDecals(const std::vector<ClothingDesignerDecal>& decals);
};

class DecalsState : public ClothingDesignerTrayState {
 public:
  explicit DecalsState(ClothingDesignerContext& context);

 protected:
  Ref<ClothingDesignerTray> Tray() const override { return _tray; }
  void OnTrayShowing() override;
  void OnTrayShown() override;
  void OnTrayHiding() override;
  std::optional<Vec3> HandTarget() const override;

 private:
  void OnDecalSelected(ClothingDesignerCarousel::Cell cell);
  void OnDecalConfirmed(bool wasChanged, bool isErased);
  void ShowFreePlaces(bool areShown);
  bool Sew(int slot, const std::string& id) const;  // false: that one is there already
  void TurnTo(int slot) const;                      // so that the child sees it
  ClothingDesignerParticleEffect::Places FreePlaces() const;
  ClothingDesignerCustomizationTray::Receiver FindPlace(const std::string& id, Vec2 finger) const;

  Ref<ClothingDesignerDecalsUI> _tray;
  SlotCursor _cursor;
  bool _shouldSpin = true;  // once, for the child to see all places
};
