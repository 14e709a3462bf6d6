// NarrowScreenReach: a narrow screen shows less of a room from side to side. So it shows a little more above and below,
// and its view goes further to reach the same ends. Beside the DollyPath, which is authored for 16:9, as the cameras
// are.
//
//   "NarrowScreenReach": { "Dolly": "/StageVirtualCamera/TrackedDolly", "Cameras": ["/StageCamera/Camera"],
//                          "VisibleHeight": 2.7, "MostHeight": 3 }
#include <algorithm>
#include <cmath>
#include <utility>

#include "animation/camera_rig.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

class NarrowScreenReach : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    for (const Ref<Camera>& camera : _cameras) _fields.push_back(camera->FieldOfView);
    Screen::Resized.Add(this, &NarrowScreenReach::Fit);
    Fit();
  }
  void OnDestroyed() override { Screen::Resized.Remove(this, &NarrowScreenReach::Fit); }

 private:
  void Fit();
  void Show(float height);

  Ref<TrackedDolly> _dolly;  // keeps its place in the world
  std::vector<Ref<Camera>> _cameras;
  std::vector<float> _fields;  // theirs, as authored
  // Metres of the room's front, from the lower to the upper edge of the screen: of 16:9, and of the narrowest.
  float _visibleHeight = 1, _mostHeight = 0;
  float _added = 0;  // at each end
};

TYPE(NarrowScreenReach, "Vantor.Cameras.NarrowScreenReach") {
  type.Base<Component>();
  type.Field("Dolly", &NarrowScreenReach::_dolly);
  type.Field("Cameras", &NarrowScreenReach::_cameras);
  type.Field("VisibleHeight", &NarrowScreenReach::_visibleHeight).NonNegative();
  type.Field("MostHeight", &NarrowScreenReach::_mostHeight).NonNegative();
}

void NarrowScreenReach::Fit() {
  constexpr float Authored = 16.0f / 9;
  const Ref<DollyPath> path = GetComponent<DollyPath>();
  if (!path || path->Points.size() < 2) return;
  const Vec2 screen = Screen::Size();
  const float shape = screen.x / screen.y, width = Authored * _visibleHeight;
  const float height = std::max(std::min(width / shape, _mostHeight), _visibleHeight);
  Show(height);
  const float missing = std::max(0.0f, width - shape * height) / 2;
  const float more = missing - std::exchange(_added, missing);
  path->Points.front().x -= more;
  path->Points.back().x += more;
  if (_dolly) _dolly->Position += more;
}

void NarrowScreenReach::Show(float height) {
  for (size_t i = 0; i < _cameras.size(); ++i) {
    const float half = std::tan(glm::radians(_fields[i]) / 2) * height / _visibleHeight;
    if (_cameras[i]) _cameras[i]->FieldOfView = glm::degrees(2 * std::atan(half));
  }
}
