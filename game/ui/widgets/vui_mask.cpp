#include "canvas/canvas.h"
#include "game/ui/buttons/ivui_button.h"
#include "object/type.h"

// The canvas's masks as widgets of the kit.
class VUIMask : public ShapeMask, public IVUIElement {};
class VUIRectMask2D : public RectMask, public IVUIElement {};

TYPE(VUIMask, "Vantor.UI.Components.VUIMask") { type.Base<ShapeMask>(); }
TYPE(VUIRectMask2D, "Vantor.UI.Components.VUIRectMask2D") { type.Base<RectMask>(); }
