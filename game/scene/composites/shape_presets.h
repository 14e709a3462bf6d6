#pragma once
// ShapePresets: switches a prop between authored shapes: a cushion laid flat or leant on, a banner rolled up or down.
//
//   "ShapePresets": { "Presets": [{ "ID": "Rolled", "SceneObjectsToDisable": ["Cloth"],
//                                   "TransformDatas": [{ "Transform": "Rod", "LocalPosition": [0, 1, 0] }] }, ...] }
//   "wire": [{ "on": "ToggleState:rolled.Entered", "call": "ShapePresets.SwitchPreset", "with": "Rolled" }]
#include <string>
#include <vector>

#include "scene/component.h"

class BoxCollider;

class ShapePresets : public Component {
  DESCRIBED;

 public:
  struct TransformData {
    Ref<SceneObject> Transform;
    Vec3 LocalPosition, LocalRotation;  // angles
    Vec3 LocalScale{1, 1, 1};
  };
  struct BoxColliderData {
    Ref<::BoxCollider> BoxCollider;
    Vec3 Center, Size;
  };
  struct ShapePresetData {
    std::string ID;
    std::vector<Ref<SceneObject>> SceneObjectsToEnable, SceneObjectsToDisable;
    std::vector<BoxColliderData> BoxColliderDatas;
    std::vector<TransformData> TransformDatas;
  };

  void SwitchPreset(const std::string& presetID);  // the first of that ID; another one changes nothing

 private:
  std::vector<ShapePresetData> _shapePresetDatas;
};
