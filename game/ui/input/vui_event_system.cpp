#include "game/ui/input/vui_event_system.h"

#include <cmath>
#include <limits>

#include "device/host.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(VUIEventSystem, "Vantor.VUI.VUIEventSystem") {
  type.Base<EventSystem>();
  type.Field("Canvas", &VUIEventSystem::_canvas);
  type.Field("ThresholdInches", &VUIEventSystem::_thresholdInches);
}
TYPE(VUIEventSystemController, "Vantor.VUI.VUIEventSystemController") {
  type.Base<Component>();
  type.Field("EventSystem", &VUIEventSystemController::EventSystem);
  type.Field("RegisterOnAwake", &VUIEventSystemController::_registerOnAwake);
  type.Field("ActiveOnRegistered", &VUIEventSystemController::_activeOnRegistered);
}

int VUIEventSystem::InchesToPixels(float orthographicSize, float inches) {
  const float pixels = orthographicSize * inches / (float(Screen::Size().y) / Host::Current().Device->Dpi());
  return std::abs(pixels) < 1e9f ? int(pixels) : std::numeric_limits<int>::min();
}

void VUIEventSystem::SetPhysicalDragThreshold(Ref<Canvas> canvas, float inches) {
  if (const Ref<Camera> camera = canvas ? canvas->WorldCamera() : nullptr)
    DragThreshold = InchesToPixels(camera->OrthographicSize, inches);
}

void VUIEventSystem::SetSelectedSceneObject(Ref<SceneObject> object) {
  if (const Ref<EventSystem> system = Current()) system->Select(object);
}

void VUIEventSystem::OnStart() { SetPhysicalDragThreshold(_canvas, _thresholdInches); }

void VUIEventSystemController::DisableInputSystem() {
  if (EventSystem) EventSystem->SetEnabled(false);
}
void VUIEventSystemController::EnableInputSystem() {
  if (EventSystem) EventSystem->SetEnabled(true);
}
void VUIEventSystemController::OnWake() {
  if (_registerOnAwake) InputSystemHandler::RegisterSystem(this, _activeOnRegistered);
}
void VUIEventSystemController::OnDestroyed() { InputSystemHandler::DeregisterSystem(this); }
