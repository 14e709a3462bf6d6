#include "game/ui/layout/screen_canvas.h"

#include "canvas/canvas.h"
#include "game/touch/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(ScreenCanvas, "Vantor.UI.Components.ScreenCanvas") { type.Base<Component>(); }

void ScreenCanvas::Place() {
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  const Ref<SceneObject> above = OwnObject().Parent();
  if (!canvas || !camera) return;
  if (canvas->Mode() != CanvasMode::ScreenSpaceCamera) canvas->SetMode(CanvasMode::ScreenSpaceCamera);
  if (canvas->WorldCamera() != camera) canvas->SetWorldCamera(camera);
  const float distance = (above ? above->Position().z : 0) - camera->OwnObject().Position().z;
  if (canvas->PlaneDistance() != distance) canvas->SetPlaneDistance(distance);
}
