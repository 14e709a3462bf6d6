#pragma once
// A title that opens and closes what stands below it.
//
//   "VUIExpandableSection": { "Expandable": "Content", "Toggle": "Title", "StateIndicator": "Title/Arrow" }
#include "game/ui/toggles/vui_toggle_button.h"
#include "game/ui/widgets/sprite_swapper.h"
#include "game/ui/widgets/vui_expandable_layout_element.h"

class VUIExpandableSection : public Component, public IVUIElement {
  DESCRIBED;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  Ref<VUIExpandableLayoutElement> Expandable() const { return _expandable; }

 private:
  void OnToggled(bool isOn);
  Ref<VUIExpandableLayoutElement> _expandable;
  Ref<VUIToggleButton> _toggle;
  Ref<SpriteSwapper> _stateIndicator;
};
