#include "game/ui/widgets/vui_dropdown.h"

#include "object/type.h"

TYPE(VUIDropdown, "Vantor.UI.Components.VUIDropdown") { type.Base<DropDown>(); }

std::string VUIDropdown::CurrentSelection() const {
  return size_t(Value()) < Options().size() ? Options()[size_t(Value())] : std::string();
}
