#pragma once
// ClothingDesignerDraggable: lets a finger pull a cell out of its tray and onto the garment, which shows at once what
// it would be like. Off the garment again, it is as before; let go over it, it stays so. On the cells of a
// ClothingDesignerCustomizationTray:
//
//   "ClothingDesignerDraggable": { "Visual": "Picture" }
#include "game/designer/widgets/customization_tray.h"
#include "game/ui/pointer/pulled_tile.h"

class ClothingDesignerDraggable : public PulledTile {
  DESCRIBED;

 protected:
  void OnPulled(const PointerEvent& event) override;
  void OnLetGo(bool counts) override;

 private:
  void Leave();

  ClothingDesignerCustomizationTray::Receiver _receiver;
  bool _wasChanged = false;
};
