#include "game/ui/widgets/vui_layout_element.h"

#include "object/type.h"

TYPE(VUILayoutElement, "Vantor.UI.Components.VUILayoutElement") { type.Base<LayoutElement>(); }
