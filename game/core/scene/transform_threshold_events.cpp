/*
 * Compares one component of an object's local pose with its value at the previous update and
 * raises an event when the threshold lies between them. CurrentValue picks the number by property
 * and axis. OnEnabled takes the first value through it, so a pose already past the threshold at
 * that moment raises nothing.
 */
#include "game/core/scene/transform_threshold_events.h"

#include "object/type.h"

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

float TransformThresholdEvents::CurrentValue() const {
  // OnEnabled calls this without checking the object first.
  if (!_monitoredTransform) return 0;
  const int axis = int(_axis);
  switch (_property) {
    case TransformProperty::LocalRotation: return _monitoredTransform->LocalAngles()[axis];
    case TransformProperty::LocalScale: return _monitoredTransform->LocalScale()[axis];
    default: return _monitoredTransform->LocalPosition()[axis];
  }
}

void TransformThresholdEvents::OnUpdate() {
  if (!_monitoredTransform) return;
  const float last = std::exchange(_lastValue, CurrentValue());
  // The pair is last <= threshold < new for a rise and new < threshold <= last for a fall. With
  // 45, a step from 50 to 45 raises nothing, and the next one to 44 raises the negative event.
  if (_lastValue > _thresholdValue && _thresholdValue >= last) {
    ThresholdCrossedPositive();
  } else if (_lastValue < _thresholdValue && _thresholdValue <= last) {
    ThresholdCrossedNegative();
  }
}
