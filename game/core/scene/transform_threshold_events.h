#pragma once
// Watches one number of an object's pose: a lid that opens past half way, a drawer that is nearly shut.
//
//   "TransformThresholdEvents": { "MonitoredTransform": "Lid", "Property": "LocalRotation", "Axis": "X",
//                                 "ThresholdValue": 45 }
//
// Angles are in degrees from 0 to 360: one that turns below 0 goes on from 360.
#include "object/event.h"
#include "object/maths.h"
#include "scene/component.h"

enum class TransformProperty { LocalPosition, LocalRotation, LocalScale };

class TransformThresholdEvents : public Component {
  DESCRIBED;

 public:
  Event<> ThresholdCrossedPositive, ThresholdCrossedNegative;

 protected:
  void OnEnabled() override { _lastValue = CurrentValue(); }
  void OnUpdate() override;

 private:
  float CurrentValue() const;

  Ref<SceneObject> _monitoredTransform;
  TransformProperty _property = TransformProperty::LocalPosition;
  Axis _axis = Axis::X;
  float _thresholdValue = 0, _lastValue = 0;
};
