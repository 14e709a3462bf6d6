/*
 * Turns a tap or a finished drag on a cell into the tray's events, both ending in Confirmed with
 * whether the cell is an empty choice.
 */
#include "game/designer/widgets/customization_tray.h"

#include "game/designer/records.h"
#include "object/type.h"

TYPE(ClothingDesignerCustomizationTray, "Vantor.VIX.ClothingDesigner.ClothingDesignerCustomizationTray") {
  type.Base<ClothingDesignerTray>();
}

void ClothingDesignerCustomizationTray::OnCellClicked(ClothingDesignerCarousel::Cell cell) {
  // Listeners to Selected act first, so Confirmed finds their work done.
  Selected(cell);
  Confirmed(true, IsEmptyChoice(cell->ID()));
}

void ClothingDesignerCustomizationTray::OnDraggableDragEnded(const ClothingDesignerCarouselCellBehaviour& cell,
                                                             bool wasChanged) {
  Confirmed(wasChanged, IsEmptyChoice(cell.ID()));
  Dragged();
  Chosen();
}
