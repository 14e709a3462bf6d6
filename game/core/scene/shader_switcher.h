#pragma once
// Shows this object and all below it with another shader and colour, and keeps it that way.
#include <string>

#include "render/renderer.h"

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
