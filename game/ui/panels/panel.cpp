#include "game/ui/panels/panel.h"

#include "authored/authoring.h"
#include "object/type.h"

TYPE(Panel, "Vantor.UI.Components.Panel") {
  type.Base<UIElementBehaviour>();
  type.Field("ShowOnStart", &Panel::_showOnStart);
  type.Field("Selectables", &Panel::_selectables);
  type.Event("ShowStarted", &Panel::ShowStartedEvent);
  type.Event("Shown", &Panel::ShownEvent);
  type.Event("HideStarted", &Panel::HideStartedEvent);
  type.Event("Hidden", &Panel::HiddenEvent);
  type.Authoring(&Panel::Author);
}

void Panel::Author(Authoring& authoring) { authoring.Default(_selectables, GetAllBelow<Selectable>()); }

void Panel::OnStart() {
  if (_showOnStart) Show();
}

void Panel::OnEnabled() {
  UIElementBehaviour::OnEnabled();
  SetSelectables(_isShownOrShowing);
  ShowTransitionStarted.Add(this, &Panel::OnShowStarted);
  Shown.Add(this, &Panel::OnPanelShown);
  HideTransitionStarted.Add(this, &Panel::OnHideStarted);
  Hidden.Add(this, &Panel::OnPanelHidden);
}

void Panel::OnDisabled() {
  UIElementBehaviour::OnDisabled();
  SetSelectables(false);
  ShowTransitionStarted.Remove(this, &Panel::OnShowStarted);
  Shown.Remove(this, &Panel::OnPanelShown);
  HideTransitionStarted.Remove(this, &Panel::OnHideStarted);
  Hidden.Remove(this, &Panel::OnPanelHidden);
}

void Panel::OnShowStarted() {
  _isShownOrShowing = true;
  _status = Status::Showing;
  ShowStartedEvent(this);
}

void Panel::OnPanelShown(Ref<IShowable> element) {
  SetSelectables(true);
  _status = Status::Shown;
  ShownEvent(element);
}

void Panel::OnHideStarted() {
  _isShownOrShowing = false;
  _status = Status::Hiding;
  const Ref<Panel> self = this;
  HideStartedEvent(this);
  if (self) SetSelectables(false);
}

void Panel::OnPanelHidden(Ref<IHideable> element) {
  _status = Status::Hidden;
  HiddenEvent(element);
}

void Panel::SetSelectables(bool isInteractable) {
  if (!IsSettingSelectables) return;
  for (const Ref<Selectable>& selectable : _selectables)
    if (selectable) selectable->SetInteractable(isInteractable);
}
