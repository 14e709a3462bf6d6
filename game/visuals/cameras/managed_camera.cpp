// ManagedCamera: makes the camera beside it known by a name as long as it exists:
//
//   "Camera": { "FieldOfView": 26 }, "ManagedCamera": { "CameraName": "StageCamera" }
#include "authored/authoring.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

class ManagedCamera : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    if (_camera) CameraManager::Instance().RegisterCamera(_cameraName, *_camera, true);
  }
  void OnDestroyed() override {
    if (!CameraManager::IsInstanceNull()) CameraManager::Instance().UnregisterCamera(_cameraName, _camera);
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_camera, GetComponent<Camera>()); }

  std::string _cameraName;
  Ref<Camera> _camera;
};

TYPE(ManagedCamera, "Vantor.Cameras.ManagedCamera") {
  type.Base<Component>();
  type.Field("CameraName", &ManagedCamera::_cameraName);
  type.Field("Camera", &ManagedCamera::_camera);
  type.Authoring(&ManagedCamera::Author);
}
