#pragma once
// The canvas's scroll view as a widget of the kit.
#include "canvas/scroll_view.h"
#include "game/ui/buttons/ivui_button.h"

class VUIScrollRect : public ScrollView, public IVUIElement {};
