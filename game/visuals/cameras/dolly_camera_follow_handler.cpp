#include "game/visuals/cameras/dolly_camera_follow_handler.h"

#include <algorithm>
#include <cmath>

#include "game/visuals/cameras/camera_extensions.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/physics.h"
#include "render/screen.h"

TYPE(DollyCameraFollowHandler, "Vantor.Game.Cameras.DollyCameraFollowHandler") {
  type.Base<Component>();
  type.Field("CameraControls", &DollyCameraFollowHandler::_cameraControls);
  type.Field("VirtualCamera", &DollyCameraFollowHandler::_virtualCamera);
}

void DollyCameraFollowHandler::OnWake() {
  if (!_virtualCamera) Log::Error("DollyCameraFollowHandler needs a virtual camera reference", this);
}

float DollyCameraFollowHandler::RatioToEdge(float x) const {
  const float half = float(Screen::Size().x) / 2, dead = half * _cameraControls->DeadZone;
  return half > dead ? std::clamp((std::abs(x - half) - dead) / (half - dead), 0.0f, 1.0f) : 0;
}

// What is pulled out of a tray's last tile belongs into this picture, unless the finger goes on outwards.
bool DollyCameraFollowHandler::IsInInvalidZone(const PointerEvent& event) const {
  constexpr float Outwards = 0.025f;  // of the screen's width
  const Vec2 size(Screen::Size()), ratio = event.Position / size, press = event.PressPosition / size;
  const bool goesOn = std::abs(ratio.x - 0.5f) > std::abs(press.x - 0.5f) + Outwards;
  return event.Hit.Object &&
         std::ranges::any_of(_cameraControls->FollowCameraInvalidZones, [&](const InvalidZoneData& zone) {
           return zone.Contains(ratio) || (!goesOn && zone.Contains(press));
         });
}

void DollyCameraFollowHandler::OnDrag(const PointerPtr& event) {
  if (!_virtualCamera || !_cameraControls || !_virtualCamera->IsLive()) return;
  if (_currentPointerEvent && _currentPointerEvent != event) return;
  const bool follows = RatioToEdge(event->Position.x) > 0 && !IsInInvalidZone(*event);
  _currentPointerEvent = follows ? event : nullptr;
}

void DollyCameraFollowHandler::OnEndDrag(const PointerPtr& event) {
  if (_currentPointerEvent == event) _currentPointerEvent = nullptr;
}

void DollyCameraFollowHandler::OnPhysicsStep() {
  if (!_currentPointerEvent) return;
  if (!_currentPointerEvent->Dragging || !_virtualCamera) {  // its press was lost
    _currentPointerEvent = nullptr;
    return;
  }
  const float x = _currentPointerEvent->Position.x, side = x > float(Screen::Size().x) / 2 ? 1.0f : -1.0f;
  const float speed = _cameraControls->MaxSpeed * _cameraControls->SpeedCurve.At(RatioToEdge(x));
  CameraExtensions::Glide(*_virtualCamera, Physics::StepLength * speed * side);
}
