#pragma once
// DollhouseUI: all that lies over a room on the screen, hidden or shown at once; an elevator hides it during its ride.
// The room's registry knows its object as "DollhouseUI".
#include <vector>

#include "object/event.h"
#include "scene/component.h"

class CanvasGroup;

class DollhouseUI : public Component {
  DESCRIBED;

 public:
  Event<> ShowStarted, HideStarted;
  void Show();
  void Hide();
  void SetVisible(bool isVisible);  // the same for pictures and films: fingers reach the room meanwhile
  bool IsVisible() const;

 private:
  void SetShown(bool isShown);
  std::vector<Ref<CanvasGroup>> _canvasGroups;
  Ref<SceneObject> _touchBlocker;  // catches all fingers while it is hidden
};
