#pragma once
// ScreenCanvas: the canvas beside it fills the view of its camera, or of the GUI camera, at the depth of the object
// above. So what the flow moves towards the camera lies over what stands behind it.
#include "scene/component.h"

class Canvas;

class ScreenCanvas : public Component {
 protected:
  void OnEnabled() override;
  void OnLateUpdate() override { Place(); }  // the flow may have moved it in this frame

 private:
  void Place();
  Ref<Canvas> _canvas;
};
