/*
 * Moves a panel from state to state, each entered by a transition of its own, and tells listeners
 * when one starts and completes. Waking makes the instances that enabling listens to, and starting
 * may enter a first state. TransitionTo keeps the state under way in _currentTransitionID, from
 * which OnTransitionCompleted learns what has been reached.
 */
#include "game/ui/panels/state_panel.h"

#include <algorithm>

#include "data/text.h"
#include "object/type.h"

TYPE(StatePanel::Transition, "Vantor.UI.Components.StatePanelTransition") {
  type.Field("ID", &StatePanel::Transition::ID);
  type.Field("Asset", &StatePanel::Transition::Asset);
}
TYPE(StatePanel, "Vantor.UI.Components.StatePanel") {
  type.Base<Component>();
  type.Field("ID", &StatePanel::_id);
  type.Field("ShownTransitionOnStart", &StatePanel::_shownTransitionOnStart);
  type.Field("Transitions", &StatePanel::_transitions);
  type.Event("TransitionStarted", &StatePanel::TransitionStarted);
  type.Event("TransitionComplete", &StatePanel::TransitionComplete);
  type.Method("Hide", &StatePanel::Hide);
  type.Method("Show", &StatePanel::Show);
  type.Method("TransitionTo", &StatePanel::TransitionTo);
}

void StatePanel::OnWake() {
  for (Transition& transition : _transitions) {
    if (!transition.Asset) continue;
    // The subject is set on the instance, so panels that share an asset would take it from each
    // other without a copy.
    transition.AssetInstance = CopyAsset(*transition.Asset);
    transition.AssetInstance->SetSubject(Ref<Object>(OwnObject()));
  }
}

void StatePanel::OnStart() {
  if (!_shownTransitionOnStart.empty()) TransitionTo(_shownTransitionOnStart);
}

void StatePanel::OnEnabled() {
  for (const Transition& transition : _transitions)
    if (transition.AssetInstance) transition.AssetInstance->Completed.Add(this, &StatePanel::OnTransitionCompleted);
}

void StatePanel::OnDisabled() {
  for (const Transition& transition : _transitions)
    if (transition.AssetInstance) transition.AssetInstance->Completed.Remove(this, &StatePanel::OnTransitionCompleted);
}

Handle<TransitionAsset> StatePanel::Find(std::string_view id) const {
  const auto found =
      std::find_if(_transitions.begin(), _transitions.end(), [&](auto& known) { return known.ID == id; });
  return found == _transitions.end() ? Handle<TransitionAsset>() : found->AssetInstance;
}

void StatePanel::TransitionTo(std::string transitionID) {
  const Ref<StatePanel> self = this;
  // Completing may run listeners through OnTransitionCompleted, which must still find the old
  // state here. The new one is therefore stored afterwards, and only if no listener has destroyed
  // the panel.
  if (const Handle<TransitionAsset> current = Find(_currentTransitionID)) current->CompleteTransition();
  if (!self) return;
  _currentTransitionID = transitionID;
  if (const Handle<TransitionAsset> next = Find(transitionID)) {
    next->StartTransition();
    if (self) TransitionStarted(this, transitionID);
  } else {
    OwnObject().SetActive(true);
    TransitionComplete(this, transitionID);
  }
}

void StatePanel::OnTransitionCompleted() {
  const Ref<StatePanel> self = this;
  // A listener may begin another transition and so change _currentTransitionID; the copy keeps
  // Shown and Hidden tied to the state that completed.
  const std::string state = _currentTransitionID;
  TransitionComplete(this, state);
  if (!self) return;
  if (Compare(state, "Shown", TextOrder::IgnoreCase) == 0) {
    Shown(this);
  } else if (Compare(state, "Hidden", TextOrder::IgnoreCase) == 0) {
    Hidden(this);
  }
}
