#pragma once
// ColorsState: the garment gets its dyes. A tap dyes the next part that has none yet.
#include "game/designer/records.h"
#include "game/designer/steps/slot_cursor.h"
#include "game/designer/tray_state.h"
#include "game/designer/widgets/customization_tray.h"

class ClothingDesignerColorsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  void SetColors(const std::vector<ClothingDesignerColorPalette>& palettes);
};

class ColorsState : public ClothingDesignerTrayState {
 public:
  explicit ColorsState(ClothingDesignerContext& context);

 protected:
  Ref<ClothingDesignerTray> Tray() const override { return _tray; }
  void OnTrayShowing() override;
  void OnTrayHiding() override;
  std::optional<Vec3> HandTarget() const override;

 private:
  void OnColorSelected(ClothingDesignerCarousel::Cell cell);
  void OnColorConfirmed(bool wasChanged, bool isErased);
  bool Dye(int slot, Color dye) const;  // without alpha: undyed again; false: it is so already
  ClothingDesignerCustomizationTray::Receiver FindRegion(Color dye, Vec2 finger) const;

  Ref<ClothingDesignerColorsUI> _tray;
  SlotCursor _cursor;
  bool _didRotateModel = false;
};
