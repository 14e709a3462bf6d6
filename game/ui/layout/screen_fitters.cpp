/*
 * Fits rectangles, scales, grids and canvases to the screen, and measures the view of the GUI
 * camera. The components don't call each other; they act on the object they stand on, when it
 * wakes or is enabled, or when a size changes. Those that need a rectangle, grid or canvas look it
 * up at each call and skip their work on it if there is none. The measuring functions share one
 * cached size, which is filled at the first read and stays until it is measured again or reset.
 */
#include "game/ui/layout/screen_fitters.h"

#include "device/host.h"
#include "game/visuals/cameras/camera_manager.h"
#include "loop/session.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(SafeAreaPadding, "Vantor.UI.Components.SafeAreaPadding") {
  type.Base<Component>();
  type.Field("Tallest", &SafeAreaPadding::_tallest);
  type.Field("Widest", &SafeAreaPadding::_widest);
}
TYPE(ScreenOrientation, "Vantor.UI.Components.Orientation") {
  type.Member("Landscape", ScreenOrientation::Landscape);
  type.Member("Portrait", ScreenOrientation::Portrait);
}
TYPE(OrientationSpecificScaler, "Vantor.UI.Components.OrientationSpecificScaler") {
  type.Base<Component>();
  type.Field("Orientation", &OrientationSpecificScaler::_orientation);
  type.Field("Scale", &OrientationSpecificScaler::_scale);
}
TYPE(GridLayoutGroupScaler, "Vantor.UI.Components.GridLayoutGroupScaler") {
  type.Base<Component>();
  type.Field("ParentRectTransform", &GridLayoutGroupScaler::_parentRectTransform);
}
TYPE(CameraTypes, "Vantor.UI.Components.CameraTypes") {
  type.Member("Main", CameraTypes::Main);
  type.Member("GUI", CameraTypes::GUI);
}
TYPE(VantorUICanvasSetup, "Vantor.UI.Components.VantorUICanvasSetup") {
  type.Base<Component>();
  type.Field("CameraToAttachTo", &VantorUICanvasSetup::_cameraToAttachTo);
}
TYPE(CanvasElementEvents, "Vantor.UI.Components.CanvasElementEvents") {
  type.Base<Component>();
  type.Event("Rebuilt", &CanvasElementEvents::Rebuilt);
  type.Event("LayoutCompleted", &CanvasElementEvents::LayoutCompleted);
  type.Event("GraphicUpdateCompleted", &CanvasElementEvents::GraphicUpdateCompleted);
}

namespace ScreenUtility {
namespace {
// A negative width means that nothing has been measured yet, so a real size must never be
// negative.
Vec2 s_size(-1);
const SessionReset s_screenFittersReset([] { s_size = Vec2(-1); });

Vec2 Size() {
  // Without a GUI camera the size stays negative, so the next read tries again.
  if (s_size.x < 0) UpdateDimensions();
  return s_size;
}
}  // namespace

void UpdateDimensions() {
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  // The orthographic size is half the height of the view. An aspect of 1.5 and a size of 5 give 15
  // by 10.
  if (camera) s_size = Vec2(camera->Aspect(), 1) * 2.0f * camera->OrthographicSize;
}
float ScreenWidth() { return Size().x; }
float ScreenHeight() { return Size().y; }
bool IsPointOnScreen(Vec3 point, float edgeBuffer) {
  // The view is centred on (0, 0), so the absolute value tests two edges at once. Points on the
  // edge count as inside, z is ignored, and a negative buffer narrows the area.
  return std::abs(point.x) <= HalfScreenWidth() + edgeBuffer && std::abs(point.y) <= HalfScreenHeight() + edgeBuffer;
}
}  // namespace ScreenUtility

void SafeAreaPadding::OnEnabled() {
  Screen::Resized.Add(this, &SafeAreaPadding::Apply);
  Apply();
}
void SafeAreaPadding::OnDisabled() { Screen::Resized.Remove(this, &SafeAreaPadding::Apply); }

void SafeAreaPadding::Apply() {
  const Ref<CanvasRect> rect = GetComponent<CanvasRect>();
  const std::vector<Display> displays = Host::Current().Device->Displays();
  if (!rect || displays.empty()) return;
  const Rect safe = displays[0].SafeArea;
  const Vec2 screen(displays[0].Drawing);
  // The Tallest ratio must not exceed the Widest one, or std::clamp has no defined result. A
  // screen of 1200 by 2100 is taller than 4:3, so its shape becomes 4/3, the height in use 900,
  // and the margin 600 above and below.
  const float shape = std::clamp(screen.x / screen.y, _tallest.x / _tallest.y, _widest.x / _widest.y);
  const Vec2 margin =
      (screen - Vec2(std::min(screen.x, screen.y * shape), std::min(screen.y, screen.x / shape))) / 2.0f;
  // Safe area and margin are both in pixels of the drawing; dividing by the screen size turns them
  // into anchor fractions. The stricter limit wins on each side, so the two are not added up.
  rect->SetAnchorMin(glm::max(Vec2(safe.X, safe.Y), margin) / screen);
  rect->SetAnchorMax(glm::min(Vec2(safe.Right(), safe.Top()), screen - margin) / screen);
}

void OrientationSpecificScaler::OnWake() {
  const Int2 size = Screen::Size();
  // A square screen fits neither orientation and is left unscaled.
  const bool isMeant = _orientation == ScreenOrientation::Landscape ? size.x > size.y : size.x < size.y;
  if (isMeant) OwnObject().SetLocalScale(OwnObject().LocalScale() * _scale);
}

void GridLayoutGroupScaler::OnEnabled() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  if (!grid) return;
  // Zero stands for not yet recorded. Values that were recorded once are kept when the component
  // is enabled again, so they remain the base for the spacing and for the way back in OnDisabled.
  if (_initialCellSize == Vec2(0)) _initialCellSize = grid->Cell();
  if (_initialSpacing == Vec2(0)) _initialSpacing = grid->Spacing();
}

void GridLayoutGroupScaler::OnDisabled() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  if (!grid) return;
  grid->SetCell(_initialCellSize);
  grid->SetSpacing(_initialSpacing);
}

void GridLayoutGroupScaler::UpdateCellSize() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  // The check on the columns also keeps the division below from dividing by zero.
  if (!grid || !_parentRectTransform || grid->Columns() < 1) return;
  const float columns = float(grid->Columns());
  const float cell = _parentRectTransform->Size().x / columns - 0.5f * columns * grid->Spacing().x;
  grid->SetCell(Vec2(cell));
  // The spacing grows with the cell, always from the recorded spacing, so repeated calls don't
  // pile up factors. With a recorded cell of 100 and spacing of 10, a cell of 150 gives 15. A
  // recorded width of zero would divide by zero, so the spacing then stays.
  if (_initialCellSize.x > 0) grid->SetSpacing(_initialSpacing * (cell / _initialCellSize.x));
}

void VantorUICanvasSetup::OnEnabled() {
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas) return;
  const CameraManager& cameras = CameraManager::Instance();
  canvas->SetMode(CanvasMode::ScreenSpaceCamera);
  // This replaces a camera that the canvas already had, each time the component is enabled.
  canvas->SetWorldCamera(_cameraToAttachTo == CameraTypes::GUI ? cameras.GUICamera() : cameras.MainCamera());
}

void CanvasElementEvents::ForceRebuild() {
  // Even without a rectangle the element is queued below, so its events don't depend on one.
  if (const Ref<CanvasRect> rect = GetComponent<CanvasRect>()) Layout::Rebuild(*rect);
  Canvas::Queue(*this);
}
