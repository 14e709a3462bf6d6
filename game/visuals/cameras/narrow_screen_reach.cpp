// NarrowScreenReach: a narrow screen shows less of a room, so its view must go further to reach the same ends. Beside
// the DollyPath, which is authored for 16:9.
//
//   "NarrowScreenReach": { "Dolly": "/StageVirtualCamera/TrackedDolly", "VisibleHeight": 2.85 }
#include <algorithm>
#include <utility>

#include "animation/camera_rig.h"
#include "object/type.h"
#include "render/screen.h"

class NarrowScreenReach : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    Screen::Resized.Add(this, &NarrowScreenReach::Fit);
    Fit();
  }
  void OnDestroyed() override { Screen::Resized.Remove(this, &NarrowScreenReach::Fit); }

 private:
  void Fit();
  Ref<TrackedDolly> _dolly;  // keeps its place in the world
  float _visibleHeight = 1;  // metres of the room's front, from the lower to the upper edge of the screen
  float _added = 0;          // at each end
};

TYPE(NarrowScreenReach, "Vantor.Cameras.NarrowScreenReach") {
  type.Base<Component>();
  type.Field("Dolly", &NarrowScreenReach::_dolly);
  type.Field("VisibleHeight", &NarrowScreenReach::_visibleHeight).NonNegative();
}

void NarrowScreenReach::Fit() {
  const Ref<DollyPath> path = GetComponent<DollyPath>();
  if (!path || path->Points.size() < 2) return;
  const Vec2 screen = Screen::Size();
  const float missing = std::max(0.0f, 16.0f / 9 - screen.x / screen.y) * _visibleHeight / 2;
  const float more = missing - std::exchange(_added, missing);
  path->Points.front().x -= more;
  path->Points.back().x += more;
  if (_dolly) _dolly->Position += more;
}
