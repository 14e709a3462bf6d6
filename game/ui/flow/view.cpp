/*
 * Carries a view through its steps. A call from the flow manager sets the state, tells observers
 * and then the components, and starts a sequence; the sequence ends in a report, which sets the
 * next state and goes back to the manager. By default that happens within the same call, so the
 * manager can be entered again before its own call returns. Telemetry runs from the opened report
 * to the closed one and is not touched when focus changes.
 */
#include "game/ui/flow/view.h"

#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(View, "Vantor.Flow.View") { type.Base<SubjectObserver>(); }
TYPE(ViewComponent, "Vantor.Flow.ViewComponent") { type.Base<SubjectObserver>(); }

void View::OnWake() {
  _state = ViewStateId::Closed;
  _isLoading = InitialLoadingState();
  InitViewComponents();
}

// Finds inactive components too. One that is added later hears nothing from the view until this
// runs again.
void View::InitViewComponents() {
  _viewComponents = GetAllBelow<ViewComponent>(Inactive::Include);
  for (const Ref<ViewComponent>& component : _viewComponents) component->CurrentView = this;
}

// Reports reach the flow manager inside these calls, and it may close this view, or destroy components, meanwhile.
template <class Call>
void View::ForEachComponent(Call call) {
  const std::vector<Ref<ViewComponent>> components = _viewComponents;
  for (const Ref<ViewComponent>& component : components)
    if (component) call(*component);
}

void View::Enter(ViewStateId state, const FlowParameters& parameters) {
  _state = state;
  _parameters = parameters;
  NotifyObservers(parameters);
}

void View::OnViewLoading(const FlowParameters& parameters) {
  ForEachComponent([&](ViewComponent& component) { component.OnViewLoading(parameters); });
}

void View::OnViewLoaded(const FlowParameters& parameters) {
  Enter(ViewStateId::Loaded, parameters);
  ForEachComponent([&](ViewComponent& component) { component.OnViewLoaded(parameters); });
  if (FlowManager::IsInstanceNull()) return;
  // Set only after the components have heard OnViewLoaded, so they cannot read the new keys there.
  // Without a manager both keep their old values.
  FromViewKey = FlowManager::Instance().LastActiveViewKey();
  FromActionKey = FlowManager::Instance().LastUsedActionKey();
}

void View::OpenView(const FlowParameters& parameters) {
  Enter(ViewStateId::Opening, parameters);
  ForEachComponent([&](ViewComponent& component) { component.OpenView(parameters); });
  StartOpeningSequence();
}

void View::GainFocus(const FlowParameters& parameters) {
  // Uncovering shares the state Opening with a first opening; the report at the end of the
  // sequence makes it Opened.
  Enter(ViewStateId::Opening, parameters);
  ForEachComponent([&](ViewComponent& component) { component.GainFocus(parameters); });
  StartFocusGainingSequence();
}

void View::CloseView(const FlowParameters& parameters) {
  Enter(ViewStateId::Closing, parameters);
  ForEachComponent([&](ViewComponent& component) { component.CloseView(parameters); });
  StartClosingSequence();
}

void View::LoseFocus(const FlowParameters& parameters) {
  Enter(ViewStateId::FocusLosing, parameters);
  ForEachComponent([&](ViewComponent& component) { component.LoseFocus(parameters); });
  StartFocusLosingSequence();
}

void View::HandleAction(const std::string& actionKey, const FlowParameters& parameters) {
  ForEachComponent([&](ViewComponent& component) { component.HandleAction(actionKey, parameters); });
}

bool View::OnTriggerAction(const std::string& actionKey, const FlowParameters& parameters) {
  bool isAccepted = true;
  // The &= still asks the remaining components after one has refused, and a single false refuses
  // the action.
  ForEachComponent([&](ViewComponent& component) { isAccepted &= component.OnTriggerAction(actionKey, parameters); });
  return isAccepted;
}

// Components are told to start but not waited for: the report follows at once. A view whose
// sequence takes time overrides this and reports at its end.
void View::StartOpeningSequence() {
  ForEachComponent([](ViewComponent& component) { component.StartOpeningSequence(); });
  OnViewOpened();
}

void View::StartFocusGainingSequence() {
  ForEachComponent([](ViewComponent& component) { component.StartFocusGainingSequence(); });
  OnFocusGain();
}

void View::StartClosingSequence() {
  ForEachComponent([](ViewComponent& component) { component.StartClosingSequence(); });
  OnViewClosed();
}

void View::StartFocusLosingSequence() {
  ForEachComponent([](ViewComponent& component) { component.StartFocusLosingSequence(); });
  OnFocusLost();
}

void View::Report(ViewStateId state) {
  // Set before the manager is told, because it may move this view on to another state before the
  // call returns.
  _state = state;
  NotifyObservers(_parameters);
  if (!FlowManager::IsInstanceNull()) FlowManager::Instance().OnViewReported(*this);
}

void View::OnViewOpened() {
  Report(ViewStateId::Opened);
  ForEachComponent([](ViewComponent& component) { component.OnViewOpened(); });
  StartTelemetry();
}

void View::OnFocusGain() {
  Report(ViewStateId::Opened);
  ForEachComponent([](ViewComponent& component) { component.OnFocusGain(); });
}

void View::OnViewClosed() {
  Report(ViewStateId::Closed);
  ForEachComponent([](ViewComponent& component) { component.OnViewClosed(); });
  EndTelemetry();
}

void View::OnFocusLost() {
  Report(ViewStateId::FocusLost);
  ForEachComponent([](ViewComponent& component) { component.OnFocusLost(); });
}

void View::StartTelemetry() {
  // If the view reports Closed inside its Opened report, EndTelemetry has already run and found no
  // context. One started now would have no close left to end it.
  if (FlowManager::IsInstanceNull() || _state == ViewStateId::Closed) return;  // it may have closed inside its report
  const auto node = FlowManager::Instance().CurrentViewNode();
  if (!node) return;
  _telemetryContext = TelemetryContext{node->ContextName, node->TrackTelemetry};
  if (!node->TrackTelemetry) return;
  VantorTelemetry::StartContext(*_telemetryContext);
  VantorTelemetry::StartTimedEvent(node->ContextName);
}

void View::EndTelemetry() {
  // Uses the context kept at opening, as the manager's current node may be another by now. The
  // reset keeps a second close report from ending it twice.
  if (!_telemetryContext || !_telemetryContext->TrackTelemetry) return;
  VantorTelemetry::EndTimedEvent(_telemetryContext->ContextName);
  VantorTelemetry::EndContext();
  _telemetryContext.reset();
}

void ViewComponent::OnDestroyed() {
  SubjectObserver::OnDestroyed();
  CurrentView = nullptr;
}
