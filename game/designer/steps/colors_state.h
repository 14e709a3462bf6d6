#pragma once
// ColorsState: the garment gets its dyes. A tap dyes the next part that has none yet.
#include "game/designer/records.h"
#include "game/designer/steps/customization_state.h"
#include "game/designer/steps/slot_cursor.h"

class ClothingDesignerColorsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  void SetColors(const std::vector<ClothingDesignerColorPalette>& palettes);
};

class ColorsState : public CustomizationState {
 public:
  explicit ColorsState(ClothingDesignerContext& context);

 protected:
  void OnTrayShowing() override;
  void OnSelected(Cell cell) override;
  void OnConfirmed(bool isErased) override;
  Receiver FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell, const RayHit& cloth) override;
  Places FreePlaces() const override;
  bool IsSomethingOn() const override;

 private:
  // Without alpha it is undyed again. False: it is so already.
  bool Dye(int slot, Color dye, std::optional<Vec3> place) const;

  Ref<ClothingDesignerColorsUI> _tray;
  SlotCursor _cursor;
  bool _didRotateModel = false;
};
