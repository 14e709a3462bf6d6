#include "game/ui/dialogs/navigation_group.h"

#include "object/type.h"

TYPE(NavigationGroup, "Vantor.VUI.NavigationGroup") { type.Base<Component>(); }

void NavigationGroup::UpdateChildSelectables() { _selectables = GetAllBelow<Selectable>(Inactive::Include); }

void NavigationGroup::UpdateNavigationLinks() {
  UpdateChildSelectables();
  for (const Ref<Selectable>& one : _selectables) {
    if (one->Links.Mode == NavigationMode::None) continue;
    const auto find = [&](SelectableDirection direction) {
      return SelectableExtensions::FindNearestSelectable(*one, _selectables, direction);
    };
    one->Links = {NavigationMode::Explicit,        false,
                  find(SelectableDirection::Up),   find(SelectableDirection::Down),
                  find(SelectableDirection::Left), find(SelectableDirection::Right)};
  }
}
