#pragma once
#include "game/ui/dialogs/selectable_extensions.h"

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
