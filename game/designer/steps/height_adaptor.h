#pragma once
// PayoffAnimationHeightAdaptor: lifts the icon to which a new garment hops, for dolls that are taller than others, and
// what stands on the stage for it.
//
//   "PayoffAnimationHeightAdaptor": {
//     "Camera": "/Stage/Camera", "DressupIconRectTransform": "Disc",
//     "ScaleByCharacterIDList": [{ "CharacterID": "Osiria", "Scale": 1.1 }]
//   }
#include <optional>
#include <string>
#include <vector>

#include "scene/component.h"

class Camera;
class CanvasRect;

class PayoffAnimationHeightAdaptor : public Component {
  DESCRIBED;

 public:
  struct ScaleByCharacterID {
    std::string CharacterID;
    float Scale = 1;
  };

  void ApplyScaleByCharacterID(const std::string& id);  // who is not listed is as tall as all others
  void ApplyScale(float ratio);                         // times the height at which the icon was placed
  void ChangeClothesIconPosition();                     // the anchor goes to the icon's height, as the camera sees it

 private:
  struct Original {
    Vec2 Icon;                   // where it was placed
    float ClothesIconDepth = 0;  // before the camera
  };

  Ref<Camera> _camera;
  Ref<CanvasRect> _dressupIconRectTransform;
  Ref<SceneObject> _newClothesIconAnchor;  // on the stage; may be missing
  float _offset = 0;                       // of that, upwards, in metres
  std::vector<ScaleByCharacterID> _scaleByCharacterIDList;
  std::optional<Original> _original;
};
