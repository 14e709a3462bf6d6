/*
 * Applies an authored placement to a rectangle, picked by a doll's ID. The type descriptions bind
 * the authored field names to the members; SwitchPreset searches the filled list and writes the
 * chosen preset into that preset's own target. The values are absolute, so switching to the same
 * ID twice changes nothing more.
 */
#include "game/stage_characters/tray/dynamic_rect_transform_by_character.h"

#include <algorithm>

#include "object/type.h"
#include "scene/scene_object.h"

using Sizes = DynamicRectTransformByCharacter;
TYPE(Sizes::RectData, "Vantor.VIX.Trays.Characters.RectTransformData") {
  type.Field("Target", &Sizes::RectData::Target);
  type.Field("AnchoredPosition", &Sizes::RectData::AnchoredPosition);
  type.Field("WidthAndHeight", &Sizes::RectData::WidthAndHeight);
  type.Field("LocalRotation", &Sizes::RectData::LocalRotation);
  type.Field("LocalScale", &Sizes::RectData::LocalScale);
}
TYPE(Sizes::DynamicRectTransformPreset, "Vantor.VIX.Trays.Characters.DynamicRectTransformPreset") {
  type.Field("ID", &Sizes::DynamicRectTransformPreset::ID);
  type.Field("RectTransformData", &Sizes::DynamicRectTransformPreset::RectTransformData);
}
TYPE(DynamicRectTransformByCharacter, "Vantor.VIX.Trays.Characters.DynamicRectTransformByCharacter") {
  type.Base<Component>();
  type.Field("DynamicRectTransformPresets", &Sizes::_dynamicRectTransformPresets);
}

void DynamicRectTransformByCharacter::SwitchPreset(std::string_view characterId) {
  const auto preset = std::ranges::find(_dynamicRectTransformPresets, characterId, &DynamicRectTransformPreset::ID);
  // The search ends at the first match: a later preset with the same ID is not tried, even if the
  // first has no target.
  if (preset == _dynamicRectTransformPresets.end() || !preset->RectTransformData.Target) return;
  const RectData& data = preset->RectTransformData;
  data.Target->SetAnchoredPosition(data.AnchoredPosition);
  data.Target->SetSizeDelta(data.WidthAndHeight);
  data.Target->OwnObject().SetLocalAngles(data.LocalRotation);
  data.Target->OwnObject().SetLocalScale(data.LocalScale);
}
