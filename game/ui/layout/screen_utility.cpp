/*
 * Measures the view of the GUI camera at the first read and answers later reads from the stored
 * size. A changed camera shows only after UpdateDimensions is called or the size is reset.
 */
#include "game/ui/layout/screen_utility.h"

#include "game/visuals/cameras/camera_manager.h"
#include "loop/session.h"
#include "render/camera.h"

namespace ScreenUtility {
namespace {
Vec2 s_size(-1);
const SessionReset s_screenUtilityReset([] { s_size = Vec2(-1); });

Vec2 Size() {
  if (s_size.x < 0) UpdateDimensions();
  return s_size;
}
}  // namespace

void UpdateDimensions() {
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  // Half the view's height is the orthographic size: 4 with an aspect of 2 gives 16 by 8. Without
  // a camera the former value stays.
  if (camera) s_size = Vec2(camera->Aspect(), 1) * 2.0f * camera->OrthographicSize;
}
float ScreenWidth() { return Size().x; }
float ScreenHeight() { return Size().y; }
bool IsPointOnScreen(Vec3 point, float edgeBuffer) {
  return std::abs(point.x) <= HalfScreenWidth() + edgeBuffer && std::abs(point.y) <= HalfScreenHeight() + edgeBuffer;
}
}  // namespace ScreenUtility
