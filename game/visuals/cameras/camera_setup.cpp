// CameraSetup: lets the game's own touch widgets be touched through the camera beside it (TouchManager).
#include "game/touch/touch_manager.h"
#include "object/type.h"
#include "render/camera.h"

class CameraSetup : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    const Ref<Camera> camera = GetComponent<Camera>();
    if (_addToTouchManager && camera) TouchManager::Instance().AddCamera(*camera);
  }
  void OnDestroyed() override {
    const Ref<Camera> camera = GetComponent<Camera>();
    if (_addToTouchManager && camera && !TouchManager::IsInstanceNull()) TouchManager::Instance().RemoveCamera(*camera);
  }

 private:
  bool _addToTouchManager = false;
};

TYPE(CameraSetup, "Vantor.Cameras.CameraSetup") {
  type.Base<Component>();
  type.Field("AddToTouchManager", &CameraSetup::_addToTouchManager);
}
