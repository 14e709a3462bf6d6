#pragma once
// VUIEventSystem: an event system whose drags begin after the same way of the finger on every screen.
#include "game/ui/input/input_system_handler.h"
#include "input/event_system.h"

class VUIEventSystem : public EventSystem {
  DESCRIBED;

 public:
  void SetPhysicalDragThreshold(float inches) { DragThreshold = InchesToPixels(inches); }
  static int InchesToPixels(float inches);
  static void SetSelectedSceneObject(Ref<SceneObject> object);  // of the current event system; none clears

 protected:
  void OnStart() override { SetPhysicalDragThreshold(_thresholdInches); }

 private:
  float _thresholdInches = 0.0625f;  // 1.6 mm: 10 pixels at 160 dpi
};

// Lets the InputSystemHandler switch an event system. It is known by its object's name.
class VUIEventSystemController : public Component, public IInputSystemController {
  DESCRIBED;

 public:
  Ref<::EventSystem> EventSystem;

  std::string Id() const override { return OwnObject().Name(); }
  void DisableInputSystem() override;
  void EnableInputSystem() override;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  bool _registerOnAwake = true, _activeOnRegistered = true;
};
