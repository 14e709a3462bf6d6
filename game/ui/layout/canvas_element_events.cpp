/*
 * Makes the canvas element's events available to wiring in data and lets a caller ask for a new
 * round of them.
 */
#include "game/ui/layout/canvas_element_events.h"

#include "canvas/layout.h"
#include "object/type.h"

TYPE(CanvasElementEvents, "Vantor.UI.Components.CanvasElementEvents") {
  type.Base<Component>();
  type.Event("Rebuilt", &CanvasElementEvents::Rebuilt);
  type.Event("LayoutCompleted", &CanvasElementEvents::LayoutCompleted);
  type.Event("GraphicUpdateCompleted", &CanvasElementEvents::GraphicUpdateCompleted);
}

// Without a CanvasRect the layout is skipped, but the events are still queued.
void CanvasElementEvents::ForceRebuild() {
  if (const Ref<CanvasRect> rect = GetComponent<CanvasRect>()) Layout::Rebuild(*rect);
  Canvas::Queue(*this);
}
