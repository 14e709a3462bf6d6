/*
 * Hands the device's back key to one of the handlers that have signed up. A handler component
 * signs up through Register while its own view is open, and leaves when an event finds that view
 * in another state or when the component is disabled. The service keeps its list sorted by
 * priority, listens to the flow once there is a handler, and passes each release to the end of the
 * list. Register does nothing without the service, so the initializer has to run before the first
 * view with a handler opens.
 */
#include "game/ui/back/back_button_service.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(ViewFocusBackButtonHandler, "Vantor.VIX.UI.ViewFocusBackButtonHandler") {
  type.Base<Component>();
  type.Field("ViewKey", &ViewFocusBackButtonHandler::_viewKey);
  type.Field("Priority", &ViewFocusBackButtonHandler::_priority);
  type.Event("BackButtonPressed", &ViewFocusBackButtonHandler::BackButtonPressed);
}
TYPE(UIBackButtonHandler, "Vantor.VIX.UI.UIBackButtonHandler") {
  type.Base<ViewFocusBackButtonHandler>();
  type.Field("VUIButton", &UIBackButtonHandler::_vuiButton);
  type.Field("UIButton", &UIBackButtonHandler::_uiButton);
}
TYPE(BackButtonServiceInitializer, "Vantor.VIX.Initialization.BackButtonServiceInitializer") {
  type.Base<ScriptableInitializer>();
}

void BackButtonService::AddBackButtonHandler(Ref<IBackButtonHandler> handler) {
  if (!handler || std::find(_handlers.begin(), _handlers.end(), handler) != _handlers.end()) return;
  // Emptied references go first, because the search below calls Priority() on the entries it
  // meets.
  std::erase_if(_handlers, [](const Ref<IBackButtonHandler>& known) { return !known; });
  // A newcomer goes behind those of equal priority, so the later one gets the key: adding a 3 to
  // 0, 3, 5 gives 0, 3, new 3, 5.
  const auto place = std::upper_bound(_handlers.begin(), _handlers.end(), handler,
                                      [](const auto& a, const auto& b) { return a->Priority() < b->Priority(); });
  _handlers.insert(place, handler);
  if (_handlers.size() > 1 || FlowManager::IsInstanceNull()) return;
  FlowManager::Instance().ClearBackButtonAction();
  FlowManager::Instance().BackButtonReleased.Add(this, &BackButtonService::OnBackButtonReleased);
}

void BackButtonService::RemoveBackButtonHandler(Ref<IBackButtonHandler> handler) {
  // Emptied references go as well, or they would keep the list from running empty and the
  // subscription from ending.
  std::erase_if(_handlers, [&](const Ref<IBackButtonHandler>& known) { return !known || known == handler; });
  if (_handlers.empty() && !FlowManager::IsInstanceNull())
    FlowManager::Instance().BackButtonReleased.Remove(this, &BackButtonService::OnBackButtonReleased);
}

void BackButtonService::OnBackButtonReleased() {
  if (!_handlers.empty() && _handlers.back()) _handlers.back()->OnBackButtonPressed();
}

// Its view may not be the current one yet; then the news that it has opened follows.
void ViewFocusBackButtonHandler::OnEnabled() {
  GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &ViewFocusBackButtonHandler::OnViewGameEvent);
  // If the view was already open before this was enabled, no event may follow, so the current view
  // is asked directly.
  const Ref<View> current = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
  Register(current && current->Key == _viewKey);
}

void ViewFocusBackButtonHandler::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<ViewGameEvent>(this, &ViewFocusBackButtonHandler::OnViewGameEvent);
  Register(false);
}

void ViewFocusBackButtonHandler::OnViewGameEvent(const ViewGameEvent& event) {
  if (!event.View || event.View->Key != _viewKey) return;
  Register(event.View->State() == ViewStateId::Opened);  // news that it has opened may come after it was covered
}

void ViewFocusBackButtonHandler::Register(bool isInFocus) {
  const Ref<BackButtonService> service = CoreServices::Get<BackButtonService>();
  if (!service) return;
  isInFocus ? service->AddBackButtonHandler(this) : service->RemoveBackButtonHandler(this);
}

// Listeners of BackButtonPressed hear of the key first, with or without a button. The VUIButton
// gets a click as if from a pointer; the other button is looked at only if there is no VUIButton,
// and fires only if it accepts the press.
void UIBackButtonHandler::OnBackButtonPressed() {
  ViewFocusBackButtonHandler::OnBackButtonPressed();
  if (_vuiButton) {
    Send<IPointerClick>(_vuiButton->OwnObject(), std::make_shared<PointerEvent>());
  } else if (_uiButton && _uiButton->OnButtonDown()) {
    _uiButton->OnButtonFire();
  }
}

void BackButtonServiceInitializer::Initialize() {
  CoreServices::Own<BackButtonService>(std::make_unique<BackButtonService>());
  OnSuccess();
}
