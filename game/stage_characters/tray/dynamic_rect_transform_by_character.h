#pragma once
// DynamicRectTransformByCharacter: rectangles that are as large as a doll's picture.
//
//   "DynamicRectTransformByCharacter": { "DynamicRectTransformPresets": [
//       { "ID": "Tidelle", "RectTransformData": { "Target": ".", "WidthAndHeight": [110, 150] } }, ... ] }
#include <string>
#include <string_view>
#include <vector>

#include "canvas/canvas_rect.h"

class DynamicRectTransformByCharacter : public Component {
  DESCRIBED;

 public:
  struct RectData {
    Ref<CanvasRect> Target;
    Vec2 AnchoredPosition, WidthAndHeight;
    Vec3 LocalRotation, LocalScale{1, 1, 1};  // degrees
  };
  struct DynamicRectTransformPreset {
    std::string ID;
    RectData RectTransformData;
  };

  void SwitchPreset(std::string_view characterId);  // the first of that doll; none: it stays as it is

 private:
  std::vector<DynamicRectTransformPreset> _dynamicRectTransformPresets;
};
