/*
 * Plays an element's show and hide transitions and tells when they start and end. OnWake makes the
 * element's own copies of the authored assets; Show and Hide start one copy and stop the other. A
 * request that finds no copy is kept in a flag, which OnWake redeems. Shown and Hidden follow from
 * the copies' Completed events, which are heard only while the component is enabled.
 */
#include "game/ui/elements/ui_element.h"

#include "object/type.h"

TYPE(UIElementBehaviour, "Vantor.UI.UIElementBehaviour") {
  type.Base<Component>();
  type.Field("ID", &UIElementBehaviour::_id);
  type.Field("HideTransition", &UIElementBehaviour::_hideTransition);
  type.Field("ShowTransition", &UIElementBehaviour::_showTransition);
  type.Event("HideTransitionStarted", &UIElementBehaviour::HideTransitionStarted);
  type.Event("ShowTransitionStarted", &UIElementBehaviour::ShowTransitionStarted);
  type.Method("Hide", &UIElementBehaviour::Hide);
  type.Method("Show", &UIElementBehaviour::Show);
}
TYPE(ConditionalElementBehaviour, "Vantor.UI.ConditionalElementBehaviour") {
  type.Base<UIElementBehaviour>();
  type.Method("Refresh", &ConditionalElementBehaviour::Refresh);
}

void UIElementBehaviour::OnWake() {
  const auto take = [this](const Handle<TransitionAsset>& authored, Handle<TransitionAsset>& own) {
    if (!authored) return;
    // The subject is stored in the transition itself, so elements that share an authored asset
    // each need a copy.
    own = CopyAsset(*authored);
    own->SetSubject(OwnObject());
  };
  take(_hideTransition, _hideTransitionInstance);
  // The flag is cleared before Hide runs. At most one of the two flags is set, because each
  // request clears the other's: Show and then Hide before waking leaves only the hiding to be done
  // here.
  if (_hideTransitionInstance && std::exchange(_isHideRequested, false)) Hide();
  take(_showTransition, _showTransitionInstance);
  if (_showTransitionInstance && std::exchange(_isShowRequested, false)) Show();
}

void UIElementBehaviour::OnEnabled() {
  if (_hideTransitionInstance) _hideTransitionInstance->Completed.Add(this, &UIElementBehaviour::OnHideCompleted);
  if (_showTransitionInstance) _showTransitionInstance->Completed.Add(this, &UIElementBehaviour::OnShowCompleted);
}
void UIElementBehaviour::OnDisabled() {
  if (_hideTransitionInstance) _hideTransitionInstance->Completed.Remove(this, &UIElementBehaviour::OnHideCompleted);
  if (_showTransitionInstance) _showTransitionInstance->Completed.Remove(this, &UIElementBehaviour::OnShowCompleted);
}
void UIElementBehaviour::OnDestroyed() { _hideTransitionInstance = _showTransitionInstance = nullptr; }

void UIElementBehaviour::Hide() {
  if (_showTransitionInstance) _showTransitionInstance->StopTransition();
  _isShowRequested = false;
  _isHideRequested = !_hideTransitionInstance;
  // Leaves before the event: a request that is merely remembered has started nothing.
  if (_isHideRequested) return;
  _hideTransitionInstance->StartTransition();
  HideTransitionStarted();
}

void UIElementBehaviour::Show() {
  if (_hideTransitionInstance) _hideTransitionInstance->StopTransition();
  _isHideRequested = false;
  _isShowRequested = !_showTransitionInstance;
  if (_isShowRequested) return;
  _showTransitionInstance->StartTransition();
  ShowTransitionStarted();
}
