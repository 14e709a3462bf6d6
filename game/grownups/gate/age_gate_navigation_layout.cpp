#include "game/ui/dialogs/navigation_group.h"
#include "game/ui/dialogs/navigation_layout.h"
#include "object/type.h"

// The keys of the question that is asked, with the close button above them.
class AgeGateNavigationLayout : public NavigationLayout {
  DESCRIBED;

 public:
  void UpdateNavigationLinks() override;

 protected:
  Ref<Selectable> First() const override;

 private:
  std::vector<Ref<NavigationGroup>> _navigationGroups;
  Ref<Selectable> _closeButton;
};

TYPE(AgeGateNavigationLayout, "Vantor.VantorAgeGate.AgeGateNavigationLayout") {
  type.Base<Component>();
  type.Field("Frame", &AgeGateNavigationLayout::_frame);
  type.Field("NavigationGroups", &AgeGateNavigationLayout::_navigationGroups);
  type.Field("CloseButton", &AgeGateNavigationLayout::_closeButton);
}

void AgeGateNavigationLayout::UpdateNavigationLinks() {
  for (const Ref<NavigationGroup>& group : _navigationGroups) {
    if (!group || !group->OwnObject().IsActive()) continue;
    group->UpdateNavigationLinks();
    if (!_closeButton) continue;
    _closeButton->Links.Mode = NavigationMode::Explicit;
    _closeButton->Links.Down = SelectableExtensions::FindNearestSelectable(*_closeButton, group->Selectables());
    for (const Ref<Selectable>& key : group->Selectables())
      if (key && !key->Links.Up) key->Links.Up = _closeButton;
  }
}

Ref<Selectable> AgeGateNavigationLayout::First() const {
  for (const Ref<NavigationGroup>& group : _navigationGroups)
    if (group && group->OwnObject().IsActive())
      for (const Ref<Selectable>& key : group->Selectables())
        if (key && key->IsActiveAndEnabled()) return key;
  return _closeButton;
}
