#include "canvas/canvas.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"
#include "scene/component.h"

// ScreenCanvas: the canvas beside it fills the view of its camera, or of the GUI camera, at the depth of the object
// above. So what the flow moves towards the camera lies over what stands behind it.
class ScreenCanvas : public Component {
 protected:
  void OnEnabled() override;
  void OnLateUpdate() override { Place(); }  // the flow may have moved it in this frame

 private:
  void Place();
  Ref<Canvas> _canvas;
};

TYPE(ScreenCanvas, "Vantor.UI.Components.ScreenCanvas") { type.Base<Component>(); }

void ScreenCanvas::OnEnabled() {
  _canvas = GetComponent<Canvas>();
  if (!_canvas) return;
  _canvas->SetMode(CanvasMode::ScreenSpaceCamera);
  if (!_canvas->WorldCamera()) _canvas->SetWorldCamera(CameraManager::Instance().GUICamera());
  Place();
}

void ScreenCanvas::Place() {
  const Ref<Camera> camera = _canvas ? _canvas->WorldCamera() : nullptr;
  if (!camera) return;
  const Ref<SceneObject> above = OwnObject().Parent();
  const float distance = (above ? above->Position().z : 0) - camera->OwnObject().Position().z;
  if (_canvas->PlaneDistance() != distance) _canvas->SetPlaneDistance(distance);
}
