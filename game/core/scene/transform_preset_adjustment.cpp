/*
 * Writes a preset position or scale into another object's pose. The three methods are described by
 * name next to the fields they read, so data can supply the values and name the method to call.
 * Each call writes once; nothing holds the object there afterwards.
 */
#include "object/maths.h"
#include "object/type.h"
#include "scene/component.h"

// Puts an object where data wants it, when an event says so.
class TransformPresetAdjustment : public Component {
  DESCRIBED;

 public:
  void ApplyPresetLocalPosition();
  void ApplyPresetWorldPosition();
  void ApplyPresetLocalScale();

 private:
  // While this is empty, the three methods do nothing.
  Ref<SceneObject> _transform;
  Vec3 _presetPosition, _presetScale{1};
};

TYPE(TransformPresetAdjustment, "Vantor.Utilities.TransformPresetAdjustment") {
  type.Base<Component>();
  type.Field("Transform", &TransformPresetAdjustment::_transform);
  type.Field("PresetPosition", &TransformPresetAdjustment::_presetPosition);
  type.Field("PresetScale", &TransformPresetAdjustment::_presetScale);
  type.Method("ApplyPresetLocalPosition", &TransformPresetAdjustment::ApplyPresetLocalPosition);
  type.Method("ApplyPresetWorldPosition", &TransformPresetAdjustment::ApplyPresetWorldPosition);
  type.Method("ApplyPresetLocalScale", &TransformPresetAdjustment::ApplyPresetLocalScale);
}

void TransformPresetAdjustment::ApplyPresetLocalPosition() {
  if (_transform) _transform->SetLocalPosition(_presetPosition);
}

// Ignores where the parent stands: a preset of (0, 1, 0) means that point of the world, while the
// local variant would count it from the parent.
void TransformPresetAdjustment::ApplyPresetWorldPosition() {
  if (_transform) _transform->SetPosition(_presetPosition);
}

void TransformPresetAdjustment::ApplyPresetLocalScale() {
  if (_transform) _transform->SetLocalScale(_presetScale);
}
