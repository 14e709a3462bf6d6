#pragma once
// DecalsState: stickers are sewn onto the garment. Rings of stitches show where there is still room for one; they go
// with the step.
#include "game/designer/records.h"
#include "game/designer/steps/customization_state.h"
#include "game/designer/steps/slot_cursor.h"

class ClothingDesignerDecalsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  void SetDecals(const std::vector<ClothingDesignerDecal>& decals);
};

class DecalsState : public CustomizationState {
 public:
  explicit DecalsState(ClothingDesignerContext& context);

 protected:
  void OnTrayShowing() override;
  void OnTrayHiding() override;
  void ShowHands() override;
  void OnSelected(Cell cell) override;
  void OnConfirmed(bool isErased) override;
  Receiver FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell, const RayHit& cloth) override;
  Places FreePlaces() const override;
  bool IsSomethingOn() const override;

 private:
  void OnSpun();
  void ShowFreePlaces(bool areShown);
  bool Sew(int slot, const std::string& id) const;  // false: that one is there already

  Ref<ClothingDesignerDecalsUI> _tray;
  SlotCursor _cursor;
  int _changed = -1;        // the place of the last sticker
  bool _shouldSpin = true;  // once, for a child to see all places, who has not found one yet
};
