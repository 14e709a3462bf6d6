// Paint: covers what was authored, without changing that, and is kept where it should be.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/paint/paintable.h"
#include "render/shader.h"

using testing::IsEmpty;

namespace {
struct PaintTest : testing::Test {
  GameRun Game;
  Handle<Shader> Surface = MakeAsset<Shader>("surface");
  Handle<Material> Wood = Material::Make(Surface, "Wood"), Felt = Material::Make(Surface, "Felt");

  PaintTest() {
    Surface->SetText("property color _TilingColor = 1 1 1 0\nvoid Surface(inout SurfaceData s) {}", "surface");
  }

  // Three parts, two of them of wood.
  PaintableTarget& Put(const std::string& kind, std::shared_ptr<GenericData> data = {}) {
    SceneObject& wall = PutObject("Wall", R"({ "components": { "MeshRenderer": {}, ")" + kind +
                                              R"(": { "ID": "Wall", "Renderers": [".", "A", "B"] } },
        "children": { "A": { "components": { "MeshRenderer": {} } }, "B": { "components": { "MeshRenderer": {} } } } })");
    const auto parts = wall.GetAllBelow<MeshRenderer>();
    for (size_t i = 0; i < parts.size(); ++i) parts[i]->SetMaterials({i < 2 ? Wood : Felt});
    if (data) wall.GetComponent<IGenericDataReceiver>()->SetData(data);
    return *wall.GetComponent<PaintableTarget>();
  }
  static Handle<Material> MaterialOf(const PaintableTarget& wall, size_t part) {
    return wall.Renderers()[part]->Materials()[0];
  }
  static Color ColorOf(const PaintableTarget& wall) { return MaterialOf(wall, 0)->Get<Color>("_TilingColor"); }
};
}  // namespace

TEST_F(PaintTest, EachMaterialIsCopiedOnceAndComesBack) {
  PaintableTarget& wall = Put("PaintableTarget");
  for (const Color color : {Color(1, 0, 0, 1), Color(0, 1, 0, 1)}) {
    wall.SetPaint({}, color);
    EXPECT_EQ(ColorOf(wall), color);
    EXPECT_NE(MaterialOf(wall, 0), Wood);
    EXPECT_EQ(MaterialOf(wall, 0), MaterialOf(wall, 1));
    EXPECT_NE(MaterialOf(wall, 0), MaterialOf(wall, 2));
  }
  wall.ClearPaint();
  EXPECT_EQ(MaterialOf(wall, 0), Wood);
  EXPECT_EQ(MaterialOf(wall, 2), Felt);
}

TEST_F(PaintTest, AThingKeepsItsPaintUntilThatIsCleared) {
  const auto data = std::make_shared<GenericData>();
  PaintableTarget& wall = Put("PaintableComponent", data);
  wall.SetPaint({}, {1, 0, 0, 1});
  EXPECT_EQ(data->Get<std::string>("Wall_PAINTABLE_DATA_COLOR_KEY"), "#FF0000FF");
  EXPECT_THAT(data->Get<std::string>("Wall_PAINTABLE_DATA_GUID_KEY"), IsEmpty());
  DestroyLater(wall.OwnObject());  // its room is closed
  Game.Frames(1);
  PaintableTarget& again = Put("PaintableComponent", data);
  EXPECT_EQ(ColorOf(again), Color(1, 0, 0, 1));
  again.ClearPaint();
  EXPECT_EQ(MaterialOf(Put("PaintableComponent", data), 0), Wood);
}
