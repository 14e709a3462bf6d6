#include "game/ui/widgets/vui_scroll_rect.h"

#include "object/type.h"

TYPE(VUIScrollRect, "Vantor.UI.Components.VUIScrollRect") { type.Base<ScrollView>(); }
