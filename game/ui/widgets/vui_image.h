#pragma once
// The canvas's picture as a widget of the kit.
#include "canvas/graphic.h"
#include "game/ui/buttons/ivui_button.h"

class VUIImage : public Image, public IVUIElement {
 public:
  void SetTexture(Handle<Texture> texture);  // the whole of it; none changes nothing
};
