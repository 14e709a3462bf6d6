/*
 * Describes and implements two components that work on another object's pose. One writes a preset
 * position or scale into it when one of its methods is called. The other reads one number of the
 * pose every update and raises an event when that number passes a threshold. Both do nothing while
 * no object is set.
 */
#include "game/core/scene/transform_parts.h"

#include "object/type.h"

TYPE(TransformPresetAdjustment, "Vantor.Utilities.TransformPresetAdjustment") {
  type.Base<Component>();
  type.Field("Transform", &TransformPresetAdjustment::_transform);
  type.Field("PresetPosition", &TransformPresetAdjustment::_presetPosition);
  type.Field("PresetScale", &TransformPresetAdjustment::_presetScale);
  type.Method("ApplyPresetLocalPosition", &TransformPresetAdjustment::ApplyPresetLocalPosition);
  type.Method("ApplyPresetWorldPosition", &TransformPresetAdjustment::ApplyPresetWorldPosition);
  type.Method("ApplyPresetLocalScale", &TransformPresetAdjustment::ApplyPresetLocalScale);
}
TYPE(TransformProperty, "Vantor.Utilities.TransformProperty") {
  type.Member("LocalPosition", TransformProperty::LocalPosition);
  type.Member("LocalRotation", TransformProperty::LocalRotation);
  type.Member("LocalScale", TransformProperty::LocalScale);
}
TYPE(TransformThresholdEvents, "Vantor.Utilities.TransformThresholdEvents") {
  type.Base<Component>();
  type.Field("MonitoredTransform", &TransformThresholdEvents::_monitoredTransform);
  type.Field("Property", &TransformThresholdEvents::_property);
  type.Field("Axis", &TransformThresholdEvents::_axis);
  type.Field("ThresholdValue", &TransformThresholdEvents::_thresholdValue);
  type.Event("ThresholdCrossedPositive", &TransformThresholdEvents::ThresholdCrossedPositive);
  type.Event("ThresholdCrossedNegative", &TransformThresholdEvents::ThresholdCrossedNegative);
}

// The same preset serves both position methods. With (0, 1, 0) and an unturned, unscaled parent at
// (5, 0, 0), this one puts the object at (5, 1, 0) in the world, the next one at (0, 1, 0).
void TransformPresetAdjustment::ApplyPresetLocalPosition() {
  if (_transform) _transform->SetLocalPosition(_presetPosition);
}
void TransformPresetAdjustment::ApplyPresetWorldPosition() {
  if (_transform) _transform->SetPosition(_presetPosition);
}
void TransformPresetAdjustment::ApplyPresetLocalScale() {
  if (_transform) _transform->SetLocalScale(_presetScale);
}

float TransformThresholdEvents::CurrentValue() const {
  if (!_monitoredTransform) return 0;
  // The axis serves as an index into the vector, so the order of the Axis values must match the
  // order of its components.
  const int axis = int(_axis);
  switch (_property) {
    case TransformProperty::LocalRotation: return _monitoredTransform->LocalAngles()[axis];
    case TransformProperty::LocalScale: return _monitoredTransform->LocalScale()[axis];
    default: return _monitoredTransform->LocalPosition()[axis];
  }
}

void TransformThresholdEvents::OnUpdate() {
  // Leaves _lastValue alone, so an object that goes missing does not look like a jump to 0.
  if (!_monitoredTransform) return;
  // The new value is stored before an event is raised, so a handler that throws does not make the
  // same crossing count again.
  const float last = std::exchange(_lastValue, CurrentValue());
  // Only the old value may equal the threshold. With 45, going from 40 to 45 raises nothing, and
  // going on to 50 raises the positive event.
  if (_lastValue > _thresholdValue && _thresholdValue >= last) {
    ThresholdCrossedPositive();
  } else if (_lastValue < _thresholdValue && _thresholdValue <= last) {
    ThresholdCrossedNegative();
  }
}
