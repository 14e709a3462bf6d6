// DepthModifier: when it is switched on, the camera beside it draws over all cameras that have a name.
#include <algorithm>
#include <limits>

#include "authored/authoring.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

class DepthModifier : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    float highest = -std::numeric_limits<float>::infinity();
    const CameraManager& cameras = CameraManager::Instance();
    for (const std::string& name : cameras.RegisteredKeys())
      if (const Ref<Camera> camera = cameras.Find(name)) highest = std::max(highest, camera->Depth);
    if (_camera && std::isfinite(highest)) _camera->Depth = highest + 1;
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_camera, GetComponent<Camera>()); }

  Ref<Camera> _camera;
};

TYPE(DepthModifier, "Vantor.Cameras.DepthModifier") {
  type.Base<Component>();
  type.Field("Camera", &DepthModifier::_camera);
  type.Authoring(&DepthModifier::Author);
}
