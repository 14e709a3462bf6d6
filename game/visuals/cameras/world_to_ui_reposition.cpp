// WorldToUIReposition: keeps its object on a screen over a point of the room: an arrow over a mug, a bubble over a
// doll.
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

class WorldToUIReposition : public Component {
  DESCRIBED;

 protected:
  void OnLateUpdate() override;  // after the cameras have moved

 private:
  Ref<SceneObject> _worldRoot;  // the point
  std::string _worldCameraID = "StageCamera";
  bool _syncScale = false;
};

TYPE(WorldToUIReposition, "Vantor.Game.Cameras.WorldToUIReposition") {
  type.Base<Component>();
  type.Field("WorldRoot", &WorldToUIReposition::_worldRoot);
  type.Field("WorldCameraID", &WorldToUIReposition::_worldCameraID);
  type.Field("SyncScale", &WorldToUIReposition::_syncScale);
}

void WorldToUIReposition::OnLateUpdate() {
  if (!_worldRoot || CameraManager::IsInstanceNull()) return;
  const CameraManager& cameras = CameraManager::Instance();
  const Ref<Camera> world = cameras.Find(_worldCameraID), screen = cameras.Find("GUICamera");
  if (!world || !screen) return;
  const Vec3 at = screen->ScreenToWorld(world->WorldToScreen(_worldRoot->Position()));
  OwnObject().SetPosition({at.x, at.y, OwnObject().Position().z});
  if (_syncScale) OwnObject().SetLocalScale(_worldRoot->LocalScale());
}
