#pragma once
// What buttons and toggles have in common, so that effects, scrollers and scripts need not tell them apart.
#include "object/event.h"

class IVUIElement {  // every widget of the kit
 public:
  virtual ~IVUIElement() = default;
};

class IVUIButton {
 public:
  virtual ~IVUIButton() = default;
  Event<Ref<IVUIButton>> Deselected, Pressed, Released, Selected;
};
