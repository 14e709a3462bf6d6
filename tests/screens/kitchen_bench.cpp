// The furnished kitchen without a graphics chip: what a frame costs when only what has changed is drawn, by one that is
// drawn whole.
#include <sched.h>

#include "input/input.h"
#include "render/gl.h"
#include "render/quality.h"
#include "render/screen.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

namespace {
bool HasTwoCores() {
  cpu_set_t cores;
  return sched_getaffinity(0, sizeof cores, &cores) == 0 && CPU_COUNT(&cores) <= 2;
}

// As a child finds it: a doll breathes on the fridge.
class Kitchen {
 public:
  Kitchen() {
    Touch(DeviceEvent::TouchBegan, {192, 504});
    for (float x = 192; x < 1152; x += 48) Touch(DeviceEvent::TouchMoved, {x, 504});
    Touch(DeviceEvent::TouchEnded, {1152, 504});
    PackedGame::Frames(120);
  }
  static void Touch(DeviceEvent::Kind kind, Vec2 place) {
    Input::Feed({.Is = kind, .Position = place, .Finger = 1});
    PackedGame::Frames(1);
  }

  // `change` runs a frame.
  template <class F>
  void Compare(Bench& bench, double onManyCores, double onTwo, F change) {
    Screen::IsDrawn = true;
    PackedGame::Frames(15);
    const auto draw = [&] {
      change();
      glFinish();
    };
    const double limit = !Quality::SmoothsEdges() ? 1.3 : HasTwoCores() ? onTwo : onManyCores;
    bench.Ratio(limit, draw, [&] {
      Screen::Image()->DeviceTarget();  // as if somebody else had drawn there
      draw();
    });
  }

 private:
  PackedGame _game{{.StartScene = "MainFloor"}};
};
}  // namespace

BENCH("kitchen: a doll breathes") {
  Kitchen().Compare(bench, 0.45, 0.3, [] { PackedGame::Frames(1); });
}

BENCH("kitchen: a mug is carried") {
  Kitchen kitchen;
  Kitchen::Touch(DeviceEvent::TouchBegan, {240, 185});
  for (float way = 0; way <= 1; way += 0.05f)
    Kitchen::Touch(DeviceEvent::TouchMoved, glm::mix(Vec2(240, 185), Vec2(450, 400), way));
  float x = 450;
  kitchen.Compare(bench, 0.5, 0.35, [&] {
    x = x > 450 ? 446 : 454;
    Kitchen::Touch(DeviceEvent::TouchMoved, {x, 400});
  });
}

BENCH("kitchen: three dolls breathe") {
  Kitchen kitchen;
  PackedGame::Put("dolls/howlina/howlina", {-4.4f, 0, 0.6f});
  PackedGame::Put("dolls/osiria/osiria", {-3.7f, 0, 0.6f});
  kitchen.Compare(bench, 0.7, 0.6, [] { PackedGame::Frames(1); });
}
