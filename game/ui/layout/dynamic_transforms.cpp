/*
 * Fits objects, canvas rectangles and events to the shape of the screen. Three components share
 * two helpers: Nearest picks an entry by the screen's ratio when they wake, and Record stores an
 * authored layout as an entry. The data types do the copying, with Of reading a layout from an
 * object and ApplyTo writing it back. An entry goes from Author through Record into the list, and
 * from there through Nearest to ApplyTo. Nothing here watches the screen, so after a change of its
 * size ApplyAspectRatio or CheckAspectRatioTriggers has to be called again.
 */
#include "game/ui/layout/dynamic_transforms.h"

#include <cmath>
#include <limits>

#include "object/type.h"
#include "render/screen.h"

TYPE(TransformData, "Vantor.UI.Components.TransformData") {
  type.Field("LocalPosition", &TransformData::LocalPosition);
  type.Field("LocalRotation", &TransformData::LocalRotation);
  type.Field("LocalScale", &TransformData::LocalScale);
}
TYPE(RectTransformData, "Vantor.UI.Components.RectTransformData") {
  // Brings in position, rotation and scale, so that a rectangle's data can hold these beside its
  // own five fields.
  type.Base<TransformData>();
  type.Field("AnchorMin", &RectTransformData::AnchorMin);
  type.Field("AnchorMax", &RectTransformData::AnchorMax);
  type.Field("AnchoredPosition", &RectTransformData::AnchoredPosition);
  type.Field("Pivot", &RectTransformData::Pivot);
  type.Field("SizeDelta", &RectTransformData::SizeDelta);
}
TYPE(DynamicLegacyTransform::ScreenTransform, "Vantor.UI.Components.ScreenTransform") {
  type.Field("Name", &DynamicLegacyTransform::ScreenTransform::Name);
  type.Field("AspectRatio", &DynamicLegacyTransform::ScreenTransform::AspectRatio);
  type.Field("Data", &DynamicLegacyTransform::ScreenTransform::Data);
}
TYPE(DynamicRectTransform::ScreenRectTransform, "Vantor.UI.Components.ScreenRectTransform") {
  type.Field("Name", &DynamicRectTransform::ScreenRectTransform::Name);
  type.Field("AspectRatio", &DynamicRectTransform::ScreenRectTransform::AspectRatio);
  type.Field("Data", &DynamicRectTransform::ScreenRectTransform::Data);
}
TYPE(DynamicRectTrigger::ScreenRectTriggerData, "Vantor.UI.Components.ScreenRectTriggerData") {
  type.Field("Name", &DynamicRectTrigger::ScreenRectTriggerData::Name);
  type.Field("AspectRatio", &DynamicRectTrigger::ScreenRectTriggerData::AspectRatio);
  type.Event("AspectRatioTriggered", &DynamicRectTrigger::ScreenRectTriggerData::AspectRatioTriggered);
}
TYPE(DynamicLegacyTransform, "Vantor.UI.Components.DynamicLegacyTransform") {
  type.Base<Component>();
  type.Field("Transform", &DynamicLegacyTransform::_transform);
  type.Field("TransformsByAspectRatios", &DynamicLegacyTransform::_transformsByAspectRatios);
  type.Field("RecordedAspect", &DynamicLegacyTransform::_recordedAspect);
  type.Authoring(&DynamicLegacyTransform::Author);
}
TYPE(DynamicRectTransform, "Vantor.UI.Components.DynamicRectTransform") {
  type.Base<Component>();
  type.Field("RectTransform", &DynamicRectTransform::_rectTransform);
  type.Field("RectByAspectRatios", &DynamicRectTransform::_rectByAspectRatios);
  type.Field("RecordedAspect", &DynamicRectTransform::_recordedAspect);
  type.Authoring(&DynamicRectTransform::Author);
}
TYPE(DynamicRectTrigger, "Vantor.UI.Components.DynamicRectTrigger") {
  type.Base<Component>();
  type.Field("RectTransform", &DynamicRectTrigger::_rectTransform);
  type.Field("EventByAspectRatios", &DynamicRectTrigger::_eventByAspectRatios);
  type.Event("AspectRatioTriggered", &DynamicRectTrigger::AspectRatioTriggered);
  type.Authoring(&DynamicRectTrigger::Author);
}

namespace {
// Goes through the whole list, which need not be sorted. On a screen of 1920 by 1080, about 1.778,
// the entries 1.333 and 2 are 0.445 and 0.222 away, so the second is taken. The result points into
// the list and holds only until that changes; it is null for an empty list.
template <class Entry>
const Entry* Nearest(const std::vector<Entry>& entries) {
  const float ratio = ScreenAspectRatio();
  const Entry* nearest = nullptr;
  float smallest = std::numeric_limits<float>::max();
  for (const Entry& entry : entries) {
    const float difference = std::abs(entry.AspectRatio - ratio);
    // With equal distances the earlier entry stays, so the order of the list decides between
    // duplicates.
    if (difference >= smallest) continue;
    smallest = difference;
    nearest = &entry;
  }
  return nearest;
}

// Keeps one layout for a ratio, so that authoring again replaces the entry instead of adding
// another.
template <class Entry, class Data>
void Record(std::vector<Entry>& entries, float ratio, Data data) {
  // Zero is the default of _recordedAspect and means that the authored layout is not to be kept.
  if (ratio <= 0) return;
  for (Entry& entry : entries)
    if (std::abs(entry.AspectRatio - ratio) < 0.01f) {
      // Takes over the exact ratio but leaves the name alone. With 1.78 to record, an entry of
      // 1.777 is 0.003 away and is overwritten; one of 1.75 is 0.03 away and stays as it is.
      entry.AspectRatio = ratio;
      entry.Data = std::move(data);
      return;
    }
  // Filled by position, so an entry type used here must declare name, ratio and data in this
  // order.
  entries.push_back({"", ratio, std::move(data)});
}
}  // namespace

float ScreenAspectRatio() {
  const Int2 size = Screen::Size();
  // Converted before dividing, since whole numbers would turn 1920 by 1080 into 1.
  return float(size.x) / float(size.y);
}

void TransformData::ApplyTo(SceneObject& object) const {
  object.SetLocalPose({LocalPosition, LocalRotation, LocalScale});
}

TransformData TransformData::Of(const SceneObject& object) {
  return {object.LocalPosition(), object.LocalRotation(), object.LocalScale()};
}

void RectTransformData::ApplyTo(CanvasRect& rect) const {
  // Named with its class because the method of the same name here hides it. It is not virtual
  // either, so the declared type of the data decides which one runs.
  TransformData::ApplyTo(rect.OwnObject());
  rect.SetAnchorMin(AnchorMin);
  rect.SetAnchorMax(AnchorMax);
  rect.SetPivot(Pivot);
  rect.SetSizeDelta(SizeDelta);
  rect.SetAnchoredPosition(AnchoredPosition);  // last: it decides where the rectangle stands
}

// The values go in by position, in the order in which the struct declares them, which is not the
// order of ApplyTo. All five after the base are of one type, so two that are swapped would still
// compile.
RectTransformData RectTransformData::Of(const CanvasRect& rect) {
  return {TransformData::Of(rect.OwnObject()),
          rect.AnchorMin(),
          rect.AnchorMax(),
          rect.AnchoredPosition(),
          rect.Pivot(),
          rect.SizeDelta()};
}

void DynamicLegacyTransform::ApplyAspectRatio() {
  const ScreenTransform* nearest = Nearest(_transformsByAspectRatios);
  if (nearest && _transform) nearest->Data.ApplyTo(*_transform);
}

void DynamicLegacyTransform::Author(Authoring&) {
  // An object set in the data is kept. The fallback is the component's own object, so there is
  // something to read either way.
  if (!_transform) _transform = OwnObject();
  Record(_transformsByAspectRatios, _recordedAspect, TransformData::Of(*_transform));
}

void DynamicRectTransform::ApplyAspectRatio() {
  const ScreenRectTransform* nearest = Nearest(_rectByAspectRatios);
  if (nearest && _rectTransform) nearest->Data.ApplyTo(*_rectTransform);
}

void DynamicRectTransform::Author(Authoring&) {
  if (!_rectTransform) _rectTransform = GetComponent<CanvasRect>();
  // Without a rectangle no entry is recorded, and the list stays as authored.
  if (_rectTransform) Record(_rectByAspectRatios, _recordedAspect, RectTransformData::Of(*_rectTransform));
}

void DynamicRectTrigger::Author(Authoring&) {
  if (!_rectTransform) _rectTransform = GetComponent<CanvasRect>();
}

void DynamicRectTrigger::CheckAspectRatioTriggers() {
  const ScreenRectTriggerData* nearest = Nearest(_eventByAspectRatios);
  if (!nearest || !_rectTransform) return;
  const ScreenRectTriggerData chosen = *nearest;  // a handler may destroy this
  // The entry's listeners hear of it before those of the component.
  nearest->AspectRatioTriggered(chosen.Name, chosen.AspectRatio);
  AspectRatioTriggered(chosen.Name, chosen.AspectRatio);
}
