#include "game/visuals/cameras/dolly_camera_drag_handler.h"

#include "game/visuals/cameras/camera_extensions.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(DollyCameraDragHandler, "Vantor.Game.Cameras.DollyCameraDragHandler") {
  type.Base<Component>();
  type.Field("CameraControls", &DollyCameraDragHandler::_cameraControls);
  type.Field("VirtualCamera", &DollyCameraDragHandler::_virtualCamera);
  type.Field("IsInverted", &DollyCameraDragHandler::_isInverted);
}

void DollyCameraDragHandler::OnWake() {
  if (!_virtualCamera) Log::Error("DollyCameraDragHandler needs a virtual camera reference", this);
}

// Passed on by something else, whose press did not come here.
void DollyCameraDragHandler::OnBeginDrag(const PointerPtr& event) {
  if (event->Dragged != OwnObject()) _currentPointerId = event->Id;
}

void DollyCameraDragHandler::OnDrag(const PointerPtr& event) {
  const Ref<Camera> eye = event->PressCamera();
  if (!_virtualCamera || !_cameraControls || !eye || event->Id != _currentPointerId || !_virtualCamera->IsLive())
    return;
  const float depth = -eye->OwnObject().Position().z;  // the front edge of the rooms
  const auto across = [&](Vec2 at) { return eye->ScreenToWorld({at, depth}).x; };
  const float moved = across(event->Position) - across(event->Position - Vec2(event->Delta.x, 0));
  CameraExtensions::Glide(*_virtualCamera, moved * _cameraControls->CameraDragRatio * (_isInverted ? -1.0f : 1.0f));
}
