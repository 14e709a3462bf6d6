#pragma once
// ScreenCanvas: the canvas beside it fills the view of the GUI camera, at the depth of the object above. So what the
// flow moves towards the camera lies over what stands behind it.
#include "scene/component.h"

class ScreenCanvas : public Component {
 protected:
  void OnEnabled() override { Place(); }
  void OnLateUpdate() override { Place(); }  // the flow may have moved it in this frame

 private:
  void Place();
};
