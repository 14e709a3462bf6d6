#pragma once
// The canvas's layout element as a widget of the kit.
#include "canvas/layout.h"
#include "game/ui/buttons/ivui_button.h"

class VUILayoutElement : public LayoutElement, public IVUIElement {};
