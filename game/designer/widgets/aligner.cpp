// RectTransformAligner: keeps a thing on a stage above or below the middle of a canvas element, as a camera sees it: a
// bin beside a tray, whatever the window's shape.
//
//   "RectTransformAligner": { "Camera": "/Stage/Camera", "RectTransform": "/Canvas/BinPlace" }
#include "authored/authoring.h"
#include "canvas/canvas_rect.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

class RectTransformAligner : public Component {
  DESCRIBED;

 protected:
  // After all updates, and the tray's slide. It moves along the world's x alone.
  void OnLateUpdate() override {
    const Ref<Camera> screen = CameraManager::Instance().GUICamera();
    if (!_camera || !_rectTransform || !_transform || !screen) return;
    const auto corners = _rectTransform->Corners();
    const Vec3 place = _transform->Position();
    const float x = screen->WorldToScreen((corners[0] + corners[2]) * 0.5f).x;
    const Vec3 seen = _camera->WorldToScreen(place);
    _transform->SetPosition({_camera->ScreenToWorld({x, seen.y, seen.z}).x, place.y, place.z});
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_transform, Ref<SceneObject>(OwnObject())); }

  Ref<Camera> _camera;
  Ref<CanvasRect> _rectTransform;
  Ref<SceneObject> _transform;  // left out: its own object
};

TYPE(RectTransformAligner, "Vantor.VIX.ClothingDesigner.RectTransformAligner") {
  type.Base<Component>();
  type.Field("Camera", &RectTransformAligner::_camera);
  type.Field("RectTransform", &RectTransformAligner::_rectTransform);
  type.Field("Transform", &RectTransformAligner::_transform);
  type.Authoring(&RectTransformAligner::Author);
}
