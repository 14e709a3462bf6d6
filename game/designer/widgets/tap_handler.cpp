#include "game/designer/widgets/tap_handler.h"

#include "object/type.h"

TYPE(ClothingDesignerTapHandler, "Vantor.VIX.ClothingDesigner.ClothingDesignerTapHandler") { type.Base<Component>(); }

void ClothingDesignerTapHandler::OnPointerClick(const PointerPtr& event) {
  if (!event->Dragging) OnTapped(event->Position);
}
