/*
 * Turns a drag threshold in inches into pixels of the current device, and lets InputSystemHandler
 * switch an event system through a controller that registers when it wakes and deregisters when it
 * is destroyed.
 */
#include "game/ui/input/vui_event_system.h"

#include <cmath>

#include "device/host.h"
#include "object/type.h"

TYPE(VUIEventSystem, "Vantor.VUI.VUIEventSystem") {
  type.Base<EventSystem>();
  type.Field("ThresholdInches", &VUIEventSystem::_thresholdInches);
}
TYPE(VUIEventSystemController, "Vantor.VUI.VUIEventSystemController") {
  type.Base<Component>();
  type.Field("EventSystem", &VUIEventSystemController::EventSystem);
  type.Field("RegisterOnAwake", &VUIEventSystemController::_registerOnAwake);
  type.Field("ActiveOnRegistered", &VUIEventSystemController::_activeOnRegistered);
}

// Rounds to the nearest pixel, halves upwards for positive lengths: 0.0625 inches at 264 dpi are
// 16.5 and become 17.
int VUIEventSystem::InchesToPixels(float inches) { return int(std::lround(inches * Host::Current().Device->Dpi())); }

void VUIEventSystem::SetSelectedSceneObject(Ref<SceneObject> object) {
  if (const Ref<EventSystem> system = Current()) system->Select(object);
}

void VUIEventSystemController::DisableInputSystem() {
  if (EventSystem) EventSystem->SetEnabled(false);
}
void VUIEventSystemController::EnableInputSystem() {
  if (EventSystem) EventSystem->SetEnabled(true);
}
void VUIEventSystemController::OnWake() {
  if (_registerOnAwake) InputSystemHandler::RegisterSystem(this, _activeOnRegistered);
}
// Passes the object and not its name, so a controller refused for a name already in use leaves the
// registered one in place.
void VUIEventSystemController::OnDestroyed() { InputSystemHandler::DeregisterSystem(this); }
