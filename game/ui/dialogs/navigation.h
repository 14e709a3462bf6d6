#pragma once
// For remote controls and keyboards: which button follows in each direction, worked out from where they stand.
#include <vector>

#include "canvas/selectable.h"
#include "game/ui/layout/screen_fitters.h"

enum class SelectableDirection { Up = 0, Down = 1, Left = 2, Right = 3 };

namespace SelectableExtensions {
using Selectables = std::vector<Ref<Selectable>>;
// The nearest one ahead, or none. Inactive ones do not count, nor those that are never selected.
Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others, SelectableDirection direction);
Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others);  // in any direction
}  // namespace SelectableExtensions

// Links everything below it.
class NavigationGroup : public Component {
 public:
  const SelectableExtensions::Selectables& Selectables() const { return _selectables; }
  void UpdateChildSelectables();
  void UpdateNavigationLinks();

 protected:
  void OnWake() override { UpdateChildSelectables(); }

 private:
  SelectableExtensions::Selectables _selectables;
};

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

// A row of buttons, with the close button above it.
class DialogNavigationLayout : public NavigationLayout {
  DESCRIBED;

 public:
  void UpdateNavigationLinks() override;

 protected:
  void OnStart() override { Initialize(GetComponent<CanvasElementEvents>()); }

 private:
  Ref<NavigationGroup> _buttonNavigationGroup;
  Ref<Selectable> _closeButton;
};

// Where fingers rule, nothing is selected when a screen opens. Stands beside its event system.
class InitializeFirstSelected : public Component {
 protected:
  void OnWake() override;
};

// These mark objects and hold settings for devices with a remote control. They do nothing by themselves.
class AutoSelectCloseButton : public Component {};
class AutoSelectScrollBar : public Component {};
class ScrollInputModifier : public Component {
  DESCRIBED;

 public:
  float ScrollActionsPerSecond = 100, ScrollRepeatDelay = 0.5f;
};
