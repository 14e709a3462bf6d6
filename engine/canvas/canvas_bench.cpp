#include "canvas/canvas_painter.h"
#include "canvas/canvas_raycaster.h"
#include "canvas/fitters.h"
#include "canvas/label.h"
#include "canvas/scroll_view.h"
#include "loop/session.h"
#include "render/gl.h"
#include "render/screen.h"
#include "tools/bench/bench.h"

namespace {
struct Sheet {
  Sheet() {
    Screen::IsDrawn = false;
    Top = SceneObject::Create("Canvas").AddComponent<Canvas>();
    Top->OwnObject().AddComponent<CanvasRaycaster>();
  }
  ~Sheet() { Screen::IsDrawn = true; }

  template <class T>
  T& Add(SceneObject& parent, Rect place) {
    SceneObject& object = SceneObject::Create("Part", parent);
    CanvasRect& rect = object.AddComponent<CanvasRect>();
    rect.SetSizeDelta({place.Width, place.Height});
    rect.SetAnchoredPosition({place.X, place.Y});
    return object.AddComponent<T>();
  }
  void Fill(int count) {
    for (int i = 0; i < count; ++i)
      Add<Image>(Top->OwnObject(), {float(i % 40) * 30 - 600, float(i / 40) * 28 - 350, 26, 24});
    Canvas::UpdateAll();
  }
  Session Run;
  Ref<Canvas> Top;
};
}  // namespace

BENCH("still screen of 1000 graphics") {
  Sheet sheet;
  sheet.Fill(1000);
  bench.Microseconds(20, [] { Canvas::UpdateAll(); });
  int64_t allocations = AllocationCount();
  int uploads = Gl::Held.Uploads;
  Canvas::UpdateAll();
  bench.Amount(0, "allocations", double(AllocationCount() - allocations));
  bench.Amount(0, "uploads", double(Gl::Held.Uploads - uploads));
}

BENCH("one changed label among 1000 graphics") {
  Sheet sheet;
  sheet.Fill(999);
  Label& label = sheet.Add<Label>(sheet.Top->OwnObject(), {0, 0, 200, 40});
  int number = 0;
  bench.Microseconds(100, [&] {
    label.SetText("Points: " + std::to_string(number++ % 100));
    Canvas::UpdateAll();
  });
}

BENCH("scrolling tray of 60 tiles, laid out each frame") {
  Sheet sheet;
  SceneObject& view = sheet.Add<Image>(sheet.Top->OwnObject(), {0, 0, 800, 200}).OwnObject();
  view.AddComponent<RectMask>();
  SceneObject& content = SceneObject::Create("Content", view);
  CanvasRect& rect = content.AddComponent<CanvasRect>();
  content.AddComponent<LinearLayout>().SetSpacing(10);
  content.AddComponent<SizeFitter>().SetHorizontal(Fit::Preferred);
  for (int i = 0; i < 60; ++i) {
    SceneObject& tile = sheet.Add<Image>(content, {0, 0, 150, 150}).OwnObject();
    tile.AddComponent<LayoutElement>().SetPreferred({150, 150});
    sheet.Add<Image>(tile, {0, 0, 100, 100});
  }
  Canvas::UpdateAll();
  float at = 0;
  bench.Microseconds(300, [&] {
    at = at > 2000 ? 0 : at + 3;
    rect.SetAnchoredPosition({-at, 0});
    Layout::Rebuild(rect);
    Canvas::UpdateAll();
  });
}

BENCH("finger over 1000 graphics") {
  Sheet sheet;
  sheet.Fill(1000);
  auto event = std::make_shared<PointerEvent>();
  event->Position = {640, 360};
  Ref<CanvasRaycaster> raycaster = sheet.Top->GetComponent<CanvasRaycaster>();
  std::vector<PointerHit> hits;
  bench.Microseconds(50, [&] {
    hits.clear();
    raycaster->Raycast(event, hits);
  });
}
