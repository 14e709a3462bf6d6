/*
 * Applies one authored preset to the objects it refers to: it switches them on and off, then sets
 * local poses and box sizes. A preset only touches what it lists, so whatever an earlier one
 * changed stays until another preset lists it too. The type descriptions at the end let data fill
 * in the presets and call the switch by name.
 */
#include "game/scene/composites/shape_presets.h"

#include <algorithm>

#include "object/type.h"
#include "physics/collider.h"

void ShapePresets::SwitchPreset(const std::string& presetID) {
  // The ID has to match exactly, case included.
  const auto preset = std::ranges::find(_shapePresetDatas, presetID, &ShapePresetData::ID);
  if (preset == _shapePresetDatas.end()) return;
  // Enabling comes before disabling, so an object in both lists ends up off. Empty references are
  // passed over.
  for (const Ref<SceneObject>& enabled : preset->SceneObjectsToEnable)
    if (enabled) enabled->SetActive(true);
  for (const Ref<SceneObject>& disabled : preset->SceneObjectsToDisable)
    if (disabled) disabled->SetActive(false);
  // The whole pose is replaced, scale included, and a scale not given in the data counts as 1, 1,
  // 1.
  for (const TransformData& data : preset->TransformDatas)
    if (data.Transform)
      data.Transform->SetLocalPose({data.LocalPosition, FromAngles(data.LocalRotation), data.LocalScale});
  for (const BoxColliderData& data : preset->BoxColliderDatas) {
    if (!data.BoxCollider) continue;
    data.BoxCollider->SetCenter(data.Center);
    data.BoxCollider->SetSize(data.Size);
  }
}

TYPE(ShapePresets::TransformData, "Vantor.Game.ShapePresets.TransformData") {
  type.Field("Transform", &ShapePresets::TransformData::Transform);
  type.Field("LocalPosition", &ShapePresets::TransformData::LocalPosition);
  type.Field("LocalRotation", &ShapePresets::TransformData::LocalRotation);
  type.Field("LocalScale", &ShapePresets::TransformData::LocalScale);
}

TYPE(ShapePresets::BoxColliderData, "Vantor.Game.ShapePresets.BoxColliderData") {
  type.Field("BoxCollider", &ShapePresets::BoxColliderData::BoxCollider);
  type.Field("Center", &ShapePresets::BoxColliderData::Center);
  type.Field("Size", &ShapePresets::BoxColliderData::Size);
}

TYPE(ShapePresets::ShapePresetData, "Vantor.Game.ShapePresets.ShapePresetData") {
  type.Field("ID", &ShapePresets::ShapePresetData::ID);
  type.Field("SceneObjectsToEnable", &ShapePresets::ShapePresetData::SceneObjectsToEnable);
  type.Field("SceneObjectsToDisable", &ShapePresets::ShapePresetData::SceneObjectsToDisable);
  type.Field("BoxColliderDatas", &ShapePresets::ShapePresetData::BoxColliderDatas);
  type.Field("TransformDatas", &ShapePresets::ShapePresetData::TransformDatas);
}

TYPE(ShapePresets, "Vantor.Game.ShapePresets.ShapePresets") {
  type.Base<Component>();
  type.Field("Presets", &ShapePresets::_shapePresetDatas);
  type.Method("SwitchPreset", &ShapePresets::SwitchPreset);
}
