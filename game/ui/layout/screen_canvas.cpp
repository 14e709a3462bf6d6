#include "game/ui/layout/screen_canvas.h"

#include "canvas/canvas.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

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
