#include "game/visuals/cameras/dolly_camera_drag_handler.h"

#include <algorithm>
#include <cmath>

#include "game/visuals/cameras/camera_extensions.h"
#include "input/event_system.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(DollyCameraDragHandler, "Vantor.Game.Cameras.DollyCameraDragHandler") {
  type.Base<Component>();
  type.Field("CameraControls", &DollyCameraDragHandler::_cameraControls);
  type.Field("VirtualCamera", &DollyCameraDragHandler::_virtualCamera);
  type.Field("IsInverted", &DollyCameraDragHandler::_isInverted);
}

namespace {
constexpr float Memory = 0.04f;      // seconds of a finger's way that count for its speed
constexpr float RestSeconds = 0.5f;  // from full swing to rest
constexpr float CatchingUp = 0.06f;  // seconds in which most of the way is made up that might have been a tap
constexpr float Slowest = 0.3f;      // metres a second; a finger that puts the view somewhere means that place

bool HasFingerSince(double moment) {
  const Ref<EventSystem> system = EventSystem::Current();
  return system && system->Module() &&
         std::ranges::any_of(system->Module()->Pointers(), [&](auto& finger) { return finger->PressTime > moment; });
}
}  // namespace

void DollyCameraDragHandler::OnWake() {
  if (!_virtualCamera) Log::Error("DollyCameraDragHandler needs a virtual camera reference", this);
}

// Passed on by something else, whose press did not come here.
void DollyCameraDragHandler::OnBeginDrag(const PointerPtr& event) {
  _speed = _pulledFor = 0;
  _behind = WayOf(*event, event->PressPosition, event->Position - event->Delta);
  if (event->Dragged != OwnObject()) _currentPointerId = event->Id;
}

float DollyCameraDragHandler::WayOf(const PointerEvent& event, Vec2 from, Vec2 to) const {
  const Ref<Camera> eye = event.PressCamera();
  if (!eye || !_cameraControls) return 0;
  const float depth = -eye->OwnObject().Position().z;  // the front edge of the rooms
  const auto across = [&](float x) { return eye->ScreenToWorld({x, to.y, depth}).x; };
  return (across(to.x) - across(from.x)) * _cameraControls->CameraDragRatio * (_isInverted ? -1.0f : 1.0f);
}

void DollyCameraDragHandler::OnDrag(const PointerPtr& event) {
  if (!_virtualCamera || event->Id != _currentPointerId || !_virtualCamera->IsLive()) return;
  const float way = WayOf(*event, event->Position - event->Delta, event->Position);
  CameraExtensions::Glide(*_virtualCamera, way);
  _isPulling = true;
  _pulled += way;
}

void DollyCameraDragHandler::OnEndDrag(const PointerPtr& event) {
  if (event->Id != _currentPointerId || !std::exchange(_isPulling, false)) return;
  const Ref<TrackedDolly> dolly = _virtualCamera ? _virtualCamera->GetComponent<TrackedDolly>() : nullptr;
  if (!dolly || !dolly->Path || event->WasCanceled || _pulledFor == 0) return;
  if (std::abs(_swing) < Slowest) return;
  // It slows down as (1 - t)^2, so a third of the way that it would come at full speed. The end of the house takes the
  // swing out of it earlier.
  const float at = dolly->Position, swing = _swing + 3 * std::exchange(_behind, 0.0f) / RestSeconds;
  const float way = std::clamp(at + swing * RestSeconds / 3, 0.0f, dolly->Path->Length()) - at;
  if (way != 0) _run = Run{.From = at, .Way = way, .Seconds = 3 * way / swing, .Began = Time::RealTime(), .At = at};
}

void DollyCameraDragHandler::OnUpdate() {
  const float seconds = Time::Delta(), pulled = std::exchange(_pulled, 0.0f);
  if (_isPulling && seconds > 0) Measure(pulled, seconds);
  if (_behind != 0 && _virtualCamera) {
    const float step = _behind * (1 - std::exp(-seconds / CatchingUp));
    _behind = std::abs(_behind) > 0.0005f ? _behind - step : 0;
    CameraExtensions::Glide(*_virtualCamera, step);
  }
  const Ref<TrackedDolly> dolly = _run ? _virtualCamera->GetComponent<TrackedDolly>() : nullptr;
  if (dolly && pulled == 0) RunOn(*dolly, seconds);  // the finger's last step was this frame's
}

// A finger's way ends somewhere within the last frame before it lifts, so that frame may tell too low a speed, on a
// slow screen much too low. It does not slow the swing down unless the finger has rested for all of it.
void DollyCameraDragHandler::Measure(float pulled, float seconds) {
  const auto average = [&] { return _speed / (1 - std::exp(-_pulledFor / Memory)); };  // of a short flick, too
  const float before = _pulledFor > 0 ? average() : 0;
  _speed += (pulled / seconds - _speed) * (1 - std::exp(-seconds / Memory));
  _pulledFor += seconds;
  _swing = average();
  if (pulled * before > 0 && std::abs(before) > std::abs(_swing)) _swing = before;
}

void DollyCameraDragHandler::RunOn(TrackedDolly& dolly, float seconds) {
  const bool isMovedByOthers = dolly.Position != _run->At;
  if (isMovedByOthers || HasFingerSince(_run->Began)) return _run.reset();
  _run->Passed += seconds;
  const float left = std::max(1 - _run->Passed / _run->Seconds, 0.0f);
  dolly.Position = _run->At = _run->From + _run->Way * (1 - left * left * left);
  if (left == 0) _run.reset();
}
