#include <algorithm>

#include "game/ui/dialogs/navigation_group.h"
#include "game/ui/dialogs/navigation_layout.h"
#include "game/ui/widgets/vui_expandable_layout_element.h"
#include "game/ui/widgets/vui_scroll_rect.h"
#include "object/type.h"

// From row to row; what is chosen scrolls into sight.
class VantorSettingsNavigationLayout : public NavigationLayout {
  DESCRIBED;

 public:
  void UpdateNavigationLinks() override;

 protected:
  void OnStart() override;
  void OnDestroyed() override;
  Ref<Selectable> First() const override;
  void OnChosen(Selectable& widget) override;

 private:
  void OnExpanded() { UpdateNavigationLinks(); }

  std::vector<Ref<NavigationGroup>> _navigationGroups, _activeNavigationGroups;
  Ref<Selectable> _leftNavigationSelectable, _rightNavigationSelectable;
  std::vector<Ref<VUIExpandableLayoutElement>> _expandleElements;
  Ref<VUIScrollRect> _page;
};

TYPE(VantorSettingsNavigationLayout, "Vantor.Settings.UI.VantorSettingsNavigationLayout") {
  type.Base<Component>();
  type.Field("Frame", &VantorSettingsNavigationLayout::_frame);
  type.Field("NavigationGroups", &VantorSettingsNavigationLayout::_navigationGroups);
  type.Field("LeftNavigationSelectable", &VantorSettingsNavigationLayout::_leftNavigationSelectable);
  type.Field("RightNavigationSelectable", &VantorSettingsNavigationLayout::_rightNavigationSelectable);
  type.Field("Page", &VantorSettingsNavigationLayout::_page);
}

void VantorSettingsNavigationLayout::OnStart() {
  NavigationLayout::OnStart();
  _expandleElements = GetAllBelow<VUIExpandableLayoutElement>(Inactive::Include);
  for (const auto& element : _expandleElements) {
    element->Opened.Add(this, &VantorSettingsNavigationLayout::OnExpanded);
    element->Closed.Add(this, &VantorSettingsNavigationLayout::OnExpanded);
  }
}

void VantorSettingsNavigationLayout::OnDestroyed() {
  for (const auto& element : _expandleElements) {
    if (!element) continue;
    element->Opened.Remove(this, &VantorSettingsNavigationLayout::OnExpanded);
    element->Closed.Remove(this, &VantorSettingsNavigationLayout::OnExpanded);
  }
  NavigationLayout::OnDestroyed();
}

void VantorSettingsNavigationLayout::UpdateNavigationLinks() {
  _activeNavigationGroups.clear();
  std::ranges::copy_if(_navigationGroups, std::back_inserter(_activeNavigationGroups),
                       [](const Ref<NavigationGroup>& group) { return group && group->OwnObject().IsActive(); });
  for (const Ref<NavigationGroup>& group : _activeNavigationGroups) group->UpdateNavigationLinks();
  for (size_t i = 0; i < _activeNavigationGroups.size(); ++i)
    for (const Ref<Selectable>& one : _activeNavigationGroups[i]->Selectables()) {
      const auto nearest = [&](size_t group) {
        return SelectableExtensions::FindNearestSelectable(*one, _activeNavigationGroups[group]->Selectables());
      };
      Navigation& links = one->Links;
      if (!links.Up && i > 0) links.Up = nearest(i - 1);
      if (!links.Down && i + 1 < _activeNavigationGroups.size()) links.Down = nearest(i + 1);
      if (!links.Left) links.Left = _leftNavigationSelectable;
      if (!links.Right) links.Right = _rightNavigationSelectable;
    }
}

Ref<Selectable> VantorSettingsNavigationLayout::First() const {
  for (const Ref<NavigationGroup>& group : _activeNavigationGroups)
    for (const Ref<Selectable>& one : group->Selectables())
      if (one && one->IsActiveAndEnabled()) return one;
  return _leftNavigationSelectable;
}

void VantorSettingsNavigationLayout::OnChosen(Selectable& widget) {
  if (!_page || !_page->Content || !widget.OwnObject().IsBelow(_page->Content->OwnObject())) return;
  const CanvasRect& rows = *_page->Content;
  const float window = (_page->Viewport ? _page->Viewport : _page->GetComponent<CanvasRect>())->Size().y;
  const float hidden = rows.Size().y - window;
  if (hidden <= 0) return;
  const float middle =
      (glm::inverse(rows.OwnObject().ToWorld()) * Vec4(widget.OwnObject().Position(), 1)).y - rows.Local().Y;
  _page->StopMovement();
  _page->SetVerticalPosition(std::clamp((middle - window / 2) / hidden, 0.0f, 1.0f));
}
