/*
 * Keeps transform data for several screen shapes and applies the entry nearest to the current
 * screen. Authoring adds the object's own layout as one more entry.
 */
#include "game/ui/layout/dynamic_legacy_transform.h"

#include "game/ui/layout/aspect_ratio_entries.h"
#include "object/type.h"

TYPE(DynamicLegacyTransform::ScreenTransform, "Vantor.UI.Components.ScreenTransform") {
  type.Field("Name", &DynamicLegacyTransform::ScreenTransform::Name);
  type.Field("AspectRatio", &DynamicLegacyTransform::ScreenTransform::AspectRatio);
  type.Field("Data", &DynamicLegacyTransform::ScreenTransform::Data);
}
TYPE(DynamicLegacyTransform, "Vantor.UI.Components.DynamicLegacyTransform") {
  type.Base<Component>();
  type.Field("Transform", &DynamicLegacyTransform::_transform);
  type.Field("TransformsByAspectRatios", &DynamicLegacyTransform::_transformsByAspectRatios);
  type.Field("RecordedAspect", &DynamicLegacyTransform::_recordedAspect);
  type.Authoring(&DynamicLegacyTransform::Author);
}

// With no entries the transform stays as authored; of two equally near entries the earlier one
// wins.
void DynamicLegacyTransform::ApplyAspectRatio() {
  const ScreenTransform* nearest = AspectRatioEntries::Nearest(_transformsByAspectRatios);
  if (nearest && _transform) nearest->Data.ApplyTo(*_transform);
}

void DynamicLegacyTransform::Author(Authoring&) {
  // The target must be set before its data is read below. A RecordedAspect of zero or less records
  // nothing, and 1.78 replaces an existing entry for 1.777.
  if (!_transform) _transform = OwnObject();
  AspectRatioEntries::Record(_transformsByAspectRatios, _recordedAspect, TransformData::Of(*_transform));
}
