#include "scene/component.h"

#include "object/type.h"
#include "scene/object_life.h"

TYPE(Component, "Vantor.Engine.Component") { type.Method("SetEnabled", &Component::SetEnabled); }

SceneObject& Component::OwnObject() const {
  if (!_object) throw InvalidOperationError("A component has no object while it is constructed");
  return *_object;
}

bool Component::IsActiveAndEnabled() const { return _isEnabled && !_isDying && _object && _object->IsActive(); }

void Component::SetEnabled(bool enabled) {
  if (_isEnabled == enabled) return;
  _isEnabled = enabled;
  if (_hasWoken) ObjectLife::Settle(*this);  // else its turn to wake is still to come
}

bool Component::MayRunRoutines() const {
  _hasRoutines = true;  // asked when a routine is made
  return !_isDying && _object && _object->IsActive();
}

RunningRoutine Component::StartRoutine(Routine routine, RoutineGate gate) {
  _hasRoutines = true;
  return Routines::Start(std::move(routine), this, std::move(gate));
}

void Component::StopRoutines() { Routines::StopAll(*this); }
