// Brushes: what lies under the finger shows their paint, and only what they were let go over keeps it.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/painting/painter.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/paint/paintable.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
std::vector<std::string> s_news;  // of all surfaces

class ToldSurface : public PaintableTarget {
  DESCRIBED;

 public:
  void PreviewPaint(const Handle<Texture>&, Color color) override { Tell(color.A > 0 ? "shown on " : "wiped off "); }
  void ClearPreview() override { Tell("gone from "); }
  void SetPaint(const AssetRef<Texture>&, Color) override { Tell("painted on "); }
  void ClearPaint() override { Tell("taken off "); }

 private:
  void Tell(const char* news) const { s_news.push_back(news + OwnObject().Name()); }
};

class ToldPainter : public PainterComponent {
  DESCRIBED;
  bool TakeUp(const std::string& itemID) override { return itemID == "Violet"; }
};

// From left to right a fridge with its door, a wall, and a doll before it among forty toys.
struct PaintingTest : testing::Test {
  GameRun Game;
  Ref<Camera> Eye = SceneObject::Create("Eye").AddComponent<Camera>();
  PointerPtr Finger = std::make_shared<PointerEvent>();
  const Vec3 Fridge{-1, 0, 8}, Door{-1.4f, 0, 8}, Wall{0, 0, 9}, Doll{1, 0, 8}, Sky{0, 5, 8};

  PaintingTest() {
    s_news.clear();
    CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>()).Add("StageCamera", Eye->OwnObject());
    PutObject("fridge", R"({ "layer": "Touchable",
        "components": { "ToldSurface": {}, "BoxCollider": { "Size": [0.4, 1, 0.1] } },
        "children": { "Door": { "layer": "Touchable", "position": [-0.4, 0, 0],
          "components": { "PaintableDelegateComponent": {}, "BoxCollider": { "Size": [0.4, 1, 0.1] } } } } })",
              {.Position = Fridge});
    PutObject("wall", R"({ "layer": "PaintSurfaces",
        "components": { "ToldSurface": {}, "BoxCollider": { "Size": [4, 2, 0.1] } } })",
              {.Position = Wall});
    for (int i = 0; i <= 40; ++i)
      PutObject("Toy", R"({ "layer": "Touchable", "components": { "BoxCollider": { "Size": [0.4, 1, 0.01] } } })",
                {.Position = Doll - Vec3(0, 0, 0.05f) * float(i)});
  }

  PainterComponent& Take(const std::string& item = "Violet", bool isEraser = false) {
    SceneObject& object = PutObject("Brush", std::string(R"({ "components": { "ToldPainter": { "ClearPaint": )") +
                                                 (isEraser ? "true" : "false") +
                                                 R"(, "RaycastLayerMask": ["Touchable", "PaintSurfaces"] } } })");
    const Ref<PainterComponent> brush = object.GetComponent<PainterComponent>();
    brush->Initialize(item);
    brush->OnDragStarted({}, Finger);
    return *brush;
  }
  std::vector<std::string> Over(Vec3 place) {
    Finger->Position = Vec2(Eye->WorldToScreen(place));
    GameRun::Frames(2);
    return std::exchange(s_news, {});
  }
  std::vector<std::string> LetGo(PainterComponent& brush) {
    brush.OnDragEnd({}, Finger);
    GameRun::Frames(1);
    return std::exchange(s_news, {});
  }
};
}  // namespace

TYPE(ToldSurface, "Test.ToldSurface") { type.Base<PaintableTarget>(); }
TYPE(ToldPainter, "Test.ToldPainter") { type.Base<PainterComponent>(); }

TEST_F(PaintingTest, EachSurfaceShowsThePaintWhileTheFingerIsThere) {
  PainterComponent& brush = Take();
  EXPECT_THAT(Over(Wall), ElementsAre("shown on wall"));
  EXPECT_THAT(Over(Fridge), ElementsAre("gone from wall", "shown on fridge"));
  EXPECT_THAT(Over(Door), IsEmpty()) << "it goes on, and does not begin anew";
  EXPECT_THAT(Over(Doll), ElementsAre("gone from fridge", "shown on wall")) << "however many stand before it";
  EXPECT_THAT(Over(Sky), ElementsAre("gone from wall"));
  EXPECT_THAT(LetGo(brush), IsEmpty());
}

TEST_F(PaintingTest, OnlyAFingerThatLiftsLeavesPaint) {
  PainterComponent& brush = Take();
  Over(Wall);
  EXPECT_THAT(LetGo(brush), ElementsAre("painted on wall"));

  PainterComponent& flicked = Take();
  Finger->Position = Vec2(Eye->WorldToScreen(Door));
  EXPECT_THAT(LetGo(flicked), ElementsAre("painted on fridge")) << "it was over it for less than a frame";

  PainterComponent& eraser = Take("Violet", true);
  EXPECT_THAT(Over(Fridge), ElementsAre("wiped off fridge"));
  EXPECT_THAT(LetGo(eraser), ElementsAre("taken off fridge"));

  PainterComponent& vanishing = Take();
  Over(Wall);
  DestroyNow(vanishing.OwnObject());
  EXPECT_THAT(Over(Wall), ElementsAre("gone from wall"));

  EXPECT_THAT(Over(Wall), IsEmpty());
  PainterComponent& unknown = Take("NoSuchItem");
  EXPECT_THAT(Over(Wall), IsEmpty());
  EXPECT_THAT(LetGo(unknown), IsEmpty());

  PainterComponent& interrupted = Take();
  Over(Wall);
  Finger->WasCanceled = true;  // a dialog
  EXPECT_THAT(LetGo(interrupted), ElementsAre("gone from wall"));
}
