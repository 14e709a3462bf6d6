#include "assets/assets.h"
#include "assets/template.h"
#include "canvas/canvas.h"
#include "canvas/graphic.h"
#include "game/items/carousel/vui_carousel_rect.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

BENCH("a tray of 60 things that scrolls, a frame") {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  game.Tap("Props tray");
  game.Frames(60);
  const Ref<SceneObject> tray = game.Find("Props/Tray");
  VUICarouselRect& view = *tray->GetComponent<VUICarouselRect>();
  SceneObject& row = view.Content->OwnObject();
  const Handle<Sprite> picture = row.Child(0).Find("Picture")->GetComponent<Image>()->Picture();
  while (row.ChildCount() < 60) {
    Image& shown = *Copy(row.Child(0), {.Parent = row}).Find("Picture")->GetComponent<Image>();
    shown.SetPicture(picture);
    shown.SetEnabled(true);
  }
  game.Frames(2);
  bench.Microseconds(300, [&] {
    view.UpdateContent();
    view.SetPosition(view.Position().x + 0.002f, Axis::X);
    Canvas::UpdateAll();
  });
}
