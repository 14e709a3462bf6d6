#pragma once
// A stretched rug keeps its pattern: the texture is repeated less along the shorter side.
#include <string>

#include "render/renderer.h"

class RendererRatioToUV : public Component {
  DESCRIBED;

 public:
  std::string TexturePropertyName = "_MainTex";
  bool UseScaleInsteadOfBounds = false;
  void ApplyTiling();

 protected:
  void OnWake() override { ApplyTiling(); }
};
