#pragma once
// ClothingDesignerTapHandler: tells of taps on its graphic; a finger that has moved is none.
#include "input/roles.h"
#include "object/event.h"
#include "scene/component.h"

class ClothingDesignerTapHandler : public Component, public IPointerClick {
 public:
  Event<Vec2> OnTapped;  // where, on the screen
  void OnPointerClick(const PointerPtr& event) override;
};
