// What a table full of drinks costs while it is carried about.
#include <chrono>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "tools/bench/bench.h"

BENCH("thirty moving glasses") {
  GameRun game;
  Screen::IsDrawn = false;
  SceneObject& tray = SceneObject::Create("Tray");
  Handle<Mesh> inside = MakeAsset<Mesh>("Inside");
  // Without a mesh LiquidRenderer::OnLateUpdate returns at once, and there would be nothing to
  // measure.
  inside->SetVertices({{-1, 0, -1}, {1, 2, 1}, {1, 0, 0}});
  inside->SetIndices(0, {0, 1, 2});
  const auto millisecondsOf = [&](int frames) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) {
      // Steps of 0.02 up to 0.98, then a jump back to 0: the glasses never come to rest, so their
      // wobble keeps changing.
      tray.SetPosition({float(i % 50) * 0.02f, 0, 0});
      GameRun::Frames(1);
    }
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / frames;
  };
  // The same frames with an empty tray, to be taken off the result.
  const double without = millisecondsOf(500);
  for (int i = 0; i < 30; ++i) {
    SceneObject& glass =
        PutObject("Glass", R"({ "components": { "MeshRenderer": {}, "LiquidRenderer": {} } })", {.Parent = Ref(tray)});
    glass.GetComponent<MeshRenderer>()->SetMesh(inside);
    glass.GetComponent<MeshRenderer>()->SetMaterials({MakeAsset<Material>("Drink")});
  }
  // Ten frames that do not count, so that starting the glasses stays out of the measurement.
  millisecondsOf(10);
  bench.Amount(0.1, "ms a frame for thirty glasses", millisecondsOf(500) - without);
}
