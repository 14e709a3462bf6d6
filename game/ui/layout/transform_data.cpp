/*
 * Copies the pose of an object, or the pose and layout of a rectangle, into a value with Of, and
 * writes such a value back with ApplyTo. The rectangle's versions call those of the pose first and
 * add their own fields, so both stay in step.
 */
#include "game/ui/layout/transform_data.h"

#include "object/type.h"

TYPE(TransformData, "Vantor.UI.Components.TransformData") {
  type.Field("LocalPosition", &TransformData::LocalPosition);
  type.Field("LocalRotation", &TransformData::LocalRotation);
  type.Field("LocalScale", &TransformData::LocalScale);
}
TYPE(RectTransformData, "Vantor.UI.Components.RectTransformData") {
  type.Base<TransformData>();
  type.Field("AnchorMin", &RectTransformData::AnchorMin);
  type.Field("AnchorMax", &RectTransformData::AnchorMax);
  type.Field("AnchoredPosition", &RectTransformData::AnchoredPosition);
  type.Field("Pivot", &RectTransformData::Pivot);
  type.Field("SizeDelta", &RectTransformData::SizeDelta);
}

void TransformData::ApplyTo(SceneObject& object) const {
  object.SetLocalPose({LocalPosition, LocalRotation, LocalScale});
}

TransformData TransformData::Of(const SceneObject& object) {
  return {object.LocalPosition(), object.LocalRotation(), object.LocalScale()};
}

void RectTransformData::ApplyTo(CanvasRect& rect) const {
  // The pose comes before the layout, so that the anchored position, set at the end, is not
  // overwritten by the stored local position.
  TransformData::ApplyTo(rect.OwnObject());
  rect.SetAnchorMin(AnchorMin);
  rect.SetAnchorMax(AnchorMax);
  rect.SetPivot(Pivot);
  rect.SetSizeDelta(SizeDelta);
  rect.SetAnchoredPosition(AnchoredPosition);  // last: it decides where the rectangle stands
}

RectTransformData RectTransformData::Of(const CanvasRect& rect) {
  // The values are matched to the fields by their order: the base first, then the members as they
  // are declared. All five members are Vec2, so a swapped pair would still compile.
  return {TransformData::Of(rect.OwnObject()),
          rect.AnchorMin(),
          rect.AnchorMax(),
          rect.AnchoredPosition(),
          rect.Pivot(),
          rect.SizeDelta()};
}
