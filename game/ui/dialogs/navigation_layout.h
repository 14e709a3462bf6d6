#pragma once
#include "canvas/selectable.h"
#include "game/ui/layout/canvas_element_events.h"

// Links its widgets anew whenever they have been laid out.
class NavigationLayout : public Component {
 public:
  virtual void UpdateNavigationLinks() = 0;
  void Initialize(Ref<CanvasElementEvents> events);

 protected:
  void OnDestroyed() override;

 private:
  void OnLayout() { UpdateNavigationLinks(); }
  Ref<CanvasElementEvents> _canvasElementEvents;
};
