/*
 * Moves an object away from or towards the middle as the camera's view grows or shrinks against
 * the size it was authored for. Setup records the authored local position once, and each placement
 * is computed from that, not from where the object stands now. Refresh runs every frame but goes
 * on only if the view's size has changed or it is forced. GetNewPosition then scales the position,
 * shifts it into the display's safe area if asked to, and last moves it off reserved areas. Those
 * are announced to the UI service by a component that offers its collider's box while it is
 * enabled.
 */
#include "game/touch/widgets/reposition_to_resize_cam.h"

#include <algorithm>

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/ui/elements/ui_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/renderer.h"
#include "render/screen.h"

// A part of the screen that those who are repositioned leave free: its collider.
class SafeAreaScreenSpaceReservation : public Component, public IScreenSpaceReservation {
  DESCRIBED;

 public:
  std::string ID() const override { return _id; }
  // The collider's box in the world, without its depth, measured anew at each call so that it
  // follows a moving object. Without a collider it is an empty rectangle.
  Rect Area() const override {
    const Ref<Collider> collider = GetComponent<Collider>();
    if (!collider) return {};
    const Bounds bounds = collider->WorldBounds();
    return {bounds.Min().x, bounds.Min().y, bounds.Size().x, bounds.Size().y};
  }

 protected:
  void OnEnabled() override {
    if (const auto service = CoreServices::Get<IUIService>()) service->Add(Ref<IScreenSpaceReservation>(this));
  }
  void OnDisabled() override {
    if (const auto service = CoreServices::Get<IUIService>()) service->Remove(Ref<IScreenSpaceReservation>(this));
  }

 private:
  std::string _id;
};

TYPE(SafeAreaScreenSpaceReservation, "Vantor.UI.Components.SafeAreaScreenSpaceReservation") {
  type.Base<Component>();
  type.Field("ID", &SafeAreaScreenSpaceReservation::_id);
}
TYPE(RepositiontoResizeCamAxis, "Vantor.UI.Components.RepositiontoResizeCamAxis") {
  type.Member("XAndY", RepositiontoResizeCamAxis::XAndY);
  type.Member("XOnly", RepositiontoResizeCamAxis::XOnly);
  type.Member("YOnly", RepositiontoResizeCamAxis::YOnly);
}
TYPE(RepositionToResizeCam, "Vantor.UI.Components.RepositionToResizeCam") {
  type.Base<Component>();
  type.Field("Camera", &RepositionToResizeCam::_camera);
  type.Field("RepositionAxis", &RepositionToResizeCam::_repositionAxis);
  type.Field("DefaultSize", &RepositionToResizeCam::_defaultSize);
  type.Field("TweakOffset", &RepositionToResizeCam::_tweakOffset);
  type.Field("RespectSafeArea", &RepositionToResizeCam::_respectSafeArea);
  type.Field("SafeAreaAxis", &RepositionToResizeCam::_safeAreaAxis);
  type.Event("PositionUpdated", &RepositionToResizeCam::PositionUpdated);
}

namespace {
// In pixels. The axis says which sides the display may narrow: for XOnly, a 2400 x 1080 screen
// that is safe from 100 to 2300 gives x 100, width 2200 and the full height. Without a display it
// is the whole screen.
Rect SafeArea(RepositiontoResizeCamAxis axis) {
  Rect area{0, 0, float(Screen::Size().x), float(Screen::Size().y)};
  const auto hardware = CoreServices::Get<IHardwareService>();
  const Ref<DisplayDevice> display = hardware ? hardware->GetDevice<DisplayDevice>() : Ref<DisplayDevice>();
  if (!display) return area;
  const Rect safe = display->SafeArea();
  if (axis != RepositiontoResizeCamAxis::YOnly) area.X = safe.X, area.Width = safe.Width;
  if (axis != RepositiontoResizeCamAxis::XOnly) area.Y = safe.Y, area.Height = safe.Height;
  return area;
}

// The shorter way to the point of each reserved area that lies nearest to the middle of the screen.
Vec3 ClearOfReservations(Vec3 position) {
  const auto service = CoreServices::Get<IUIService>();
  if (!service) return position;
  for (const Ref<IScreenSpaceReservation>& reservation : service->GetScreenSpaceReservations()) {
    // Reservations of other kinds in the service do not push anything here.
    if (!dynamic_cast<SafeAreaScreenSpaceReservation*>(reservation.Get())) continue;
    const Rect area = reservation->Area();
    if (!area.Contains(Vec2(position))) continue;
    // For an area from (300, 200) to (500, 384) and a position of (320, 350) the nearest point is
    // (300, 200): 20 sideways against 150 down, so only x changes, to 300.
    const Vec2 nearest(std::clamp(0.0f, area.X, area.Right()), std::clamp(0.0f, area.Y, area.Top()));
    const Vec2 way = glm::abs(nearest - Vec2(position));
    // A way of zero would change nothing, so the other one is taken then. Equal ways go to y.
    const bool isSideways = way.x != 0 && (way.y == 0 || way.x < way.y);
    isSideways ? position.x = nearest.x : position.y = nearest.y;
  }
  return position;
}
}  // namespace

void RepositionToResizeCam::Setup() {
  if (!_camera && !CameraManager::IsInstanceNull()) _camera = CameraManager::Instance().GUICamera();
  // Must happen before the first placement; a position read later would already be scaled, and
  // would be scaled again.
  if (!std::exchange(_isInitialized, true)) _startPosition = OwnObject().LocalPosition();
}

void RepositionToResizeCam::OnWake() {
  // A safe area can change while the view's size does not, so this refresh is forced.
  if (_respectSafeArea) Host::Current().Device->DisplaysChanged.Add(this, [this] { Refresh(true); });
  Refresh(true);
}

Vec3 RepositionToResizeCam::StartPosition() {
  Setup();
  return _startPosition;
}
// Setup runs first, or its first call later would overwrite the position given here. The object
// itself does not move until the next forced Refresh or change of the view.
void RepositionToResizeCam::SetStartPosition(Vec3 position) {
  Setup();
  _startPosition = position;
}

void RepositionToResizeCam::Refresh(bool forceReposition) {
  Setup();
  if (!_camera) return;
  const Vec2 screen = GetScreenSize();
  if (!forceReposition && screen == _screen) return;
  _screen = screen;
  OwnObject().SetLocalPosition(GetNewPosition(screen));
  PositionUpdated();
}

Vec2 RepositionToResizeCam::GetScreenSize() const {
  // OrthographicSize is half the height: 384 at an aspect of 16:9 gives about 1365 x 768 units.
  const float height = 2 * _camera->OrthographicSize;
  return _scaler * Vec2(height * _camera->Aspect(), height);
}

Vec3 RepositionToResizeCam::GetNewPosition(Vec2 screen) const {
  // From 1024 to 1365.33 units wide the growth is a third: with no tweak, x = 512, the old right
  // edge, becomes 682.67, the new one. An x of 0 stays in the middle.
  const Vec2 growth = screen / _defaultSize - 1.0f;
  Vec3 position = _startPosition;
  if (_repositionAxis != RepositiontoResizeCamAxis::YOnly) position.x += growth.x * (position.x + _tweakOffset);
  if (_repositionAxis != RepositiontoResizeCamAxis::XOnly) position.y += growth.y * (position.y + _tweakOffset);
  return ClearOfReservations(_respectSafeArea ? ClearOfNotches(position) : position);
}

// What slides with a panel is placed as if the panel stood at the origin: it must not depend on where that is now.
Vec3 RepositionToResizeCam::ClearOfNotches(Vec3 position) const {
  const Rect safe = SafeArea(_safeAreaAxis);
  // Begins at the object's own position, so one without renderers is treated as a point.
  Bounds look{OwnObject().Position(), {}};
  for (const Ref<Renderer>& renderer : GetAllBelow<Renderer>()) look.Include(renderer->WorldBounds());
  // The look is measured where the object is now and shifted to where it will be, without moving
  // it for the purpose.
  const Vec3 there = position - OwnObject().Position();
  const Vec3 low = _camera->WorldToScreen(look.Min() + there), high = _camera->WorldToScreen(look.Max() + there);
  // Into the safe area, with its whole look; what is larger than that lies in its middle.
  const auto way = [](float from, float to, float safeFrom, float safeTo) {
    if (to - from > safeTo - safeFrom) return (safeFrom + safeTo - from - to) / 2;
    // For a safe range of 100 to 500, a look from 80 to 200 moves by 20. As it fits, at most one
    // of the two terms is not zero. One from 0 to 500 is too long and moves by 50, to stick out
    // equally on both sides.
    return std::max(safeFrom - from, 0.0f) + std::min(safeTo - to, 0.0f);
  };
  const Vec2 pixels(way(low.x, high.x, safe.X, safe.Right()), way(low.y, high.y, safe.Y, safe.Top()));
  // Back from pixels to units: at an OrthographicSize of 384 and a height of 1080 pixels, 90
  // pixels are 64 units.
  return position + Vec3(pixels * 2.0f * _camera->OrthographicSize / _camera->PixelRect().Height, 0);
}
