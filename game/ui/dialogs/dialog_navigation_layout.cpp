#include "game/ui/dialogs/navigation_group.h"
#include "game/ui/dialogs/navigation_layout.h"
#include "object/type.h"

// A row of buttons, with the close button above it.
class DialogNavigationLayout : public NavigationLayout {
  DESCRIBED;

 public:
  void UpdateNavigationLinks() override;

 private:
  Ref<NavigationGroup> _buttonNavigationGroup;
  Ref<Selectable> _closeButton;
};

TYPE(DialogNavigationLayout, "Vantor.VUI.DialogNavigationLayout") {
  type.Base<Component>();
  type.Field("Frame", &DialogNavigationLayout::_frame);
  type.Field("ButtonNavigationGroup", &DialogNavigationLayout::_buttonNavigationGroup);
  type.Field("CloseButton", &DialogNavigationLayout::_closeButton);
}

void DialogNavigationLayout::UpdateNavigationLinks() {
  if (!_buttonNavigationGroup) return;
  _buttonNavigationGroup->UpdateNavigationLinks();
  if (!_closeButton) return;
  const auto& buttons = _buttonNavigationGroup->Selectables();
  _closeButton->Links.Mode = NavigationMode::Explicit;
  _closeButton->Links.Down = SelectableExtensions::FindNearestSelectable(*_closeButton, buttons);
  for (const Ref<Selectable>& button : buttons) button->Links.Up = _closeButton;
}
