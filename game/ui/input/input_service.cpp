/*
 * Passes one on-or-off state for the player's input on to handlers for the back key, for touches
 * and for the event system. Locks are kept by name: taking one tells each handler to switch off,
 * and a release switches them on only when no name is left. InputServiceInitializer builds the
 * service with its handlers. The event system's handler works through VUIPointerInputModule, which
 * ends running drags and presses when it is held.
 */
#include "game/ui/input/input_service.h"

#include "game/core/services/core_services.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
#include "object/type.h"

void InputService::AddHandler(std::unique_ptr<IInputHandler> handler) {
  if (!handler) throw NullArgumentError("handler");
  _inputHandlers.push_back(std::move(handler));
}

void InputService::ClearInput() {
  for (const auto& handler : _inputHandlers) handler->ClearInput();
}

// Releasing a name that holds nothing still switches the handlers on if no other lock is left.
// With Room taken twice and Map once, one release of Room leaves Map, so the call logs that name
// and returns before it reaches the handlers.
void InputService::SetInputEnabled(bool isEnabled, const std::string& lockID, bool clearInputs) {
  if (isEnabled) {
    _locks.Release(lockID);
    if (_locks.LockCount() > 0) return Log::Message("Touches locked by:\n" + _locks.ToString());
  } else {
    // Clearing comes first, while the event system's module is still active; its handler skips a
    // module that is not.
    if (clearInputs) ClearInput();
    _locks.Acquire(lockID);
  }
  for (const auto& handler : _inputHandlers) handler->SetInputEnabled(isEnabled);
}

namespace {
class EventSystemInputHandler : public IInputHandler {
 public:
  void ClearInput() override {
    const Ref<VUIPointerInputModule> module = Module();
    if (!module || !module->IsActiveModule()) return;
    // Deactivate sends the cancels and drag ends, and Activate lets the module follow fingers
    // again. The check above keeps this from switching on a module that was off.
    module->Deactivate();
    module->Activate();
  }
  void SetInputEnabled(bool isEnabled) override {
    if (const Ref<VUIPointerInputModule> module = Module()) module->SetHeld(!isEnabled);
  }

 private:
  Ref<VUIPointerInputModule> Module() const {
    return _eventSystem ? _eventSystem->Module().As<VUIPointerInputModule>() : nullptr;
  }
  // Taken once, when the handler is made, so an event system that becomes current later is not the
  // one held here.
  Ref<EventSystem> _eventSystem = EventSystem::Current();
};

class FlowManagerInputHandler : public IInputHandler {
 public:
  void ClearInput() override {}
  void SetInputEnabled(bool isEnabled) override {
    // Looked up at each call, so a back button that was set after startup is reached too.
    if (const Ref<IButton> back = FlowManager::Instance().GetBackButton()) back->SetEnabled(isEnabled);
  }
};

// Screen changes switch touches on again when they have ended. A handler of nobody's on the list of those that may be
// touched keeps them off for all others.
class TouchManagerInputHandler : public IInputHandler {
 public:
  void ClearInput() override { TouchManager::Instance().CancelAllTouches(); }
  void SetInputEnabled(bool isEnabled) override {
    TouchManager& touches = TouchManager::Instance();
    touches.SetHandlingTouches(isEnabled);
    isEnabled ? touches.RemoveFromAllowableTouches(_touchHandler) : touches.AddToAllowableTouches(_touchHandler);
  }

 private:
  TouchHandler _touchHandler;
};
}  // namespace

void InputServiceInitializer::Initialize() {
  auto& service = CoreServices::Own<InputService>(std::make_unique<InputService>());
  service.AddHandler(std::make_unique<FlowManagerInputHandler>());
  service.AddHandler(std::make_unique<TouchManagerInputHandler>());
  service.AddHandler(std::make_unique<EventSystemInputHandler>());
  OnSuccess();
}

// The flag is set before anything else because Activate does nothing while it is on. On release
// only the module of the current event system starts again; one in the background stays off.
void VUIPointerInputModule::SetHeld(bool isHeld) {
  _isHeld = isHeld;
  if (isHeld) {
    Deactivate();
  } else if (const Ref<EventSystem> system = GetComponent<EventSystem>(); system && system == EventSystem::Current()) {
    Activate();
  }
}

void VUIPointerInputModule::Activate() {
  if (!_isHeld) PointerModule::Activate();
}

// A pointer in a drag gets the end of that drag and no cancel, while one that is only pressed gets
// the cancel. The drag is wiped from the pointer afterwards, so it cannot be ended twice.
void VUIPointerInputModule::Deactivate() {
  for (const PointerPtr& event : Pointers()) {
    event->WasCanceled = true;
    if (event->Dragging && event->Dragged) {
      Send<IEndDrag>(event->Dragged, event);
      event->Dragging = false;
      event->Dragged = nullptr;
    } else if (event->Pressed) {
      Send<ICancel>(event->Pressed, event);
    }
  }
  PointerModule::Deactivate();
}

void InputBehaviour::ClearInputs() {
  if (const auto service = CoreServices::Get<InputService>()) service->ClearInput();
}

TYPE(InputServiceInitializer, "Vantor.VIX.Inputs.InputServiceInitializer") { type.Base<ScriptableInitializer>(); }
TYPE(VUIPointerInputModule, "Vantor.VIX.Inputs.VUIPointerInputModule") { type.Base<PointerModule>(); }
TYPE(InputBehaviour, "Vantor.VIX.Inputs.InputBehaviour") {
  type.Base<Component>();
  type.Method("ClearInputs", &InputBehaviour::ClearInputs);
}
