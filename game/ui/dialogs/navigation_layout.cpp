#include "game/ui/dialogs/navigation_layout.h"

void NavigationLayout::Initialize(Ref<CanvasElementEvents> events) {
  _canvasElementEvents = events;
  UpdateNavigationLinks();
  if (!events) return;
  events->LayoutCompleted.Add(this, &NavigationLayout::OnLayout);
  events->Rebuilt.Add(this, &NavigationLayout::OnLayout);
}

void NavigationLayout::OnDestroyed() {
  if (!_canvasElementEvents) return;
  _canvasElementEvents->LayoutCompleted.Remove(this, &NavigationLayout::OnLayout);
  _canvasElementEvents->Rebuilt.Remove(this, &NavigationLayout::OnLayout);
}
