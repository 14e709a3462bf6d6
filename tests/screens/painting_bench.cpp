#include <ctime>

#include "data/crypto.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/tags/prop_tags.h"
#include "game/visuals/paint/paintable.h"
#include "object/guid.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/gl.h"
#include "render/screen.h"
#include "tests/screens/leftovers.h"

namespace {
struct PaintedFloor {
  PaintedFloor() {
    Game.Frames(60);
    for (const Ref<PaintableTarget>& surface : Scenes::FindAll<PaintableTarget>())
      if (surface->GetComponent<Collider>()) Surfaces.push_back(surface);  // others are food
    Eye = RoomCamera();
  }
  // Felt and walls in a pattern, all else plain.
  void Paint() {
    for (const Ref<PaintableTarget>& surface : Surfaces) {
      const auto tags = surface->Tags();
      const bool takesPattern = std::ranges::find(tags, Tag(PropTags::Retexturable)) != tags.end();
      surface->SetPaint(takesPattern ? Pattern : AssetRef<Texture>(), {0.6f, 0.8f, 0.9f});
    }
  }
  void Clear() {
    for (const Ref<PaintableTarget>& surface : Surfaces) surface->ClearPaint();
  }
  double DrawingSeconds() {
    double fastest = 1e9;
    for (int i = 0; i < 6; ++i) {
      Eye->OwnObject().SetPosition(Eye->OwnObject().Position() +
                                   Vec3(i % 2 ? 0.002f : -0.002f, 0, 0));  // nothing of the last picture serves again
      const clock_t begin = clock();                                       // of all cores, whoever else is at work
      Eye->Render();
      Screen::Image()->DeviceSource();
      glFinish();
      if (i) fastest = std::min(fastest, double(clock() - begin) / CLOCKS_PER_SEC);
    }
    return fastest;
  }

  PackedGame Game{{.StartScene = "MainFloor"}};
  const AssetRef<Texture> Pattern{GuidOfPath("screens/wallpapers/garden.png")};
  std::vector<Ref<PaintableTarget>> Surfaces;
  Ref<Camera> Eye;
};
}  // namespace

BENCH("drawing a floor with paint on all that takes it") {
  PaintedFloor floor;
  std::vector<double> longer;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 15); ++round) {
    floor.Clear();
    floor.Game.Frames(2);
    const double plain = floor.DrawingSeconds();
    floor.Paint();
    floor.Game.Frames(2);
    longer.push_back((floor.DrawingSeconds() / plain - 1) * 100);
  }
  std::ranges::sort(longer);
  bench.Amount(5, "% longer", longer[longer.size() / 2]);
}

BENCH("what 200 strokes leave behind") {
  PaintedFloor floor;
  const Handle<Texture> picture = [&] {
    const Request<Handle<Texture>> load = floor.Pattern.Load();
    load.Wait();
    return load.Result();
  }();
  MeasureLeftovers(bench, 200, [&] {
    for (const Ref<PaintableTarget>& surface : floor.Surfaces) {
      surface->PreviewPaint(picture, {1, 1, 1, 1});
      surface->ClearPreview();
    }
    floor.Paint();
    floor.Game.Frames(2);
    floor.Clear();
  });
}
