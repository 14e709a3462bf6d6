#include "game/ui/panels/state_panel.h"

#include <algorithm>

#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/ui/elements/ui_service.h"
#include "loop/time.h"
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
TYPE(UIElementSetup, "Vantor.UI.Components.UIElementSetup") { type.Base<Component>(); }
TYPE(AutoRotator, "Vantor.UI.Components.AutoRotator") {
  type.Base<Component>();
  type.Field("XRotation", &AutoRotator::_xRotation);
  type.Field("YRotation", &AutoRotator::_yRotation);
  type.Field("ZRotation", &AutoRotator::_zRotation);
}
TYPE(RotateTransitionAsset, "Vantor.UI.Components.RotateTransitionAsset") {
  type.Base<TransitionAsset>();
  type.Field("EaseType", &RotateTransitionAsset::_easeType);
  type.Field("RotateMode", &RotateTransitionAsset::_rotateMode);
  type.Field("Target", &RotateTransitionAsset::_target);
}

void StatePanel::OnWake() {
  for (Transition& transition : _transitions) {
    if (!transition.Asset) continue;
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
  const std::string state = _currentTransitionID;
  TransitionComplete(this, state);
  if (!self) return;
  if (Compare(state, "Shown", TextOrder::IgnoreCase) == 0) {
    Shown(this);
  } else if (Compare(state, "Hidden", TextOrder::IgnoreCase) == 0) {
    Hidden(this);
  }
}

void UIElementSetup::OnWake() {
  const Ref<IUIService> service = CoreServices::Get<IUIService>();
  const Ref<IUIElement> element = GetComponent<IUIElement>();
  if (service && element) service->Add(element);
}

void UIElementSetup::OnDestroyed() {
  const Ref<IUIService> service = CoreServices::Get<IUIService>();
  const Ref<IUIElement> element = GetComponent<IUIElement>();
  if (service && element) service->Remove(element);
}

void AutoRotator::OnUpdate() {
  const Quat turn = FromAngles(Vec3(_xRotation, _yRotation, _zRotation) * Time::Delta());
  OwnObject().SetLocalRotation(OwnObject().LocalRotation() * turn);
}

void RotateTransitionAsset::StartTransition() {
  _tweener.Stop();
  if (const Ref<SceneObject> subject = SubjectObject())
    _tweener = Tweens::Turn(subject, _target, Duration(), _rotateMode)
                   .With(_easeType)
                   .After(Delay())
                   .Then({this, &RotateTransitionAsset::StopTransition});
  OnStarted();
}

void RotateTransitionAsset::CompleteTransition() {
  const Handle<RotateTransitionAsset> self = this;  // a handler may let go of it
  _tweener.Finish();
  OnCompleted();
}

void RotateTransitionAsset::StopTransition() {
  _tweener.Stop();
  OnStopped();
}
