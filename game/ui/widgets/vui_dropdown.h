#pragma once
// The canvas's drop-down list as a widget of the kit.
#include "canvas/drop_down.h"
#include "game/ui/buttons/ivui_button.h"

class VUIDropdown : public DropDown, public IVUIElement {
 public:
  std::string CurrentSelection() const;  // its text
};
