#pragma once
// Parts that data places beside a renderer.
#include <string>

#include "render/renderer.h"

// A stretched rug keeps its pattern: the texture is repeated less along the shorter side.
class RendererRatioToUV : public Component {
  DESCRIBED;

 public:
  std::string TexturePropertyName = "_MainTex";
  bool UseScaleInsteadOfBounds = false;
  void ApplyTiling();

 protected:
  void OnWake() override { ApplyTiling(); }
};

// Shows this object and all below it with another shader and colour, and keeps it that way.
class ShaderSwitcher : public Component {
  DESCRIBED;

 public:
  std::string OriginalShaderName, NewShaderName;
  Color MainColor;

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  void Switch();
  Ref<Renderer> _renderer;
};

// Marks what only authors should see. In the game its object goes before it is ever shown.
class EditorOnly : public Component {
 protected:
  void OnWake() override { DestroyNow(OwnObject()); }
};
