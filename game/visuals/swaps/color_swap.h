#pragma once
// ColorSwap: gives parts of a thing another colour for a while. What it paints is modelled white.
//
//   "ColorSwap": { "RendererDatas": [{ "Renderer": "Light", "ColorPropertyID": "_Color" }], "Colors": ["#FF0000"] }
#include <string>
#include <vector>

#include "game/visuals/swaps/material_copies.h"
#include "scene/component.h"

class ColorSwap : public Component {
  DESCRIBED;

 public:
  struct RendererData {
    Ref<::Renderer> Renderer;
    std::string ColorPropertyID = "_Color";
  };

  void SetColorIndex(int32_t index);  // one that there is not changes nothing
  void SetColor(Color color);
  void ResetColor();  // as authored

 private:
  std::vector<RendererData> _rendererDatas;
  std::vector<Color> _colors;
  MaterialCopies _copies;
};
