// Paint: covers what was authored, without changing that, and is kept where it should be.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/scene/tags/prop_tags.h"
#include "game/visuals/paint/paintable.h"
#include "object/log.h"
#include "render/shader.h"

using testing::IsEmpty;

namespace {
struct PaintTest : testing::Test {
  GameRun Game;
  const Handle<Shader> Surface = MakeAsset<Shader>("surface");
  Handle<Material> Wood = Material::Make(Surface, "Wood"), Felt = Material::Make(Surface, "Felt");
  PaintTest() {
    Surface->SetText("property color _TilingColor = 1 1 1 0\nvoid Surface(inout SurfaceData s) {}", "surface");
  }

  // Three parts, two of them of wood.
  PaintableTarget& Put(const std::string& kind, std::shared_ptr<GenericData> data = {},
                       const std::string& fields = "") {
    SceneObject& wall = PutObject("Wall", R"({ "components": { "MeshRenderer": {}, ")" + kind + R"(": { )" + fields +
                                              R"("ID": "Wall", "Renderers": [".", "A", "B"] } },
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

TEST_F(PaintTest, ABrushThatPassesLeavesNothingBehind) {
  PaintableTarget& wall = Put("PaintableTarget");
  const auto seen = [&] { return MaterialOf(wall, 0)->Get<Color>("_PreviewColor"); };
  wall.PreviewPaint({}, {0, 0, 1, 1});
  EXPECT_EQ(seen(), Color(0, 0, 1, 0)) << "it fades in";
  Game.Frames(10);
  EXPECT_THAT(seen().A, testing::AllOf(testing::Gt(0.1f), testing::Lt(1)));
  Game.Frames(10);
  EXPECT_EQ(seen(), Color(0, 0, 1, 1));
  wall.ClearPreview();
  EXPECT_EQ(MaterialOf(wall, 0), Wood);

  wall.PreviewPaint({}, {0, 0, 0, 0});
  EXPECT_EQ(MaterialOf(wall, 0), Wood) << "there is nothing to take off";
  wall.SetPaint({}, {1, 0, 0, 1});
  wall.PreviewPaint({}, {0, 0, 0, 0});
  EXPECT_EQ(ColorOf(wall).A, 0) << "nothing is applied";
  EXPECT_EQ(seen(), Color(1, 0, 0, 1)) << "its own paint fades out";
  Game.Frames(20);
  EXPECT_EQ(seen().A, 0);
  wall.ClearPreview();
  EXPECT_TRUE(MaterialOf(wall, 0)->HasKeyword("_RETEXTURABLE_ON"));
  EXPECT_FALSE(MaterialOf(wall, 0)->HasKeyword("_PREVIEW_ON"));
  EXPECT_EQ(ColorOf(wall), Color(1, 0, 0, 1));
}

TEST_F(PaintTest, OnlyNamedMaterialsTakeIt) {
  PaintableTarget& wall = Put("PaintableTarget", {}, R"("Slots": ["Felt"], )");
  wall.SetPaint({}, {1, 0, 0, 1});
  EXPECT_EQ(MaterialOf(wall, 0), Wood);
  EXPECT_EQ(MaterialOf(wall, 2)->Get<Color>("_TilingColor"), Color(1, 0, 0, 1));
}

TEST_F(PaintTest, OtherCollidersPaintTheSameSurface) {
  SceneObject& fridge = PutObject("Fridge", R"({
    "components": { "PaintableTarget": {}, "SceneObjectTags": { "Tags": ["Fridge"] } },
    "children": { "Model": { "components": { "MeshRenderer": {} }, "children": { "Door": { "components": { "PaintableDelegateComponent": {} } } } } } })");
  fridge.GetBelow<MeshRenderer>()->SetMaterials({Wood});
  const Ref<IPaintable> door = fridge.Find("Model/Door")->GetComponent<IPaintable>(),
                        body = fridge.GetComponent<IPaintable>();
  EXPECT_EQ(door->RootPaintable(), body->RootPaintable());
  EXPECT_THAT(door->Tags(), testing::ElementsAre(Tag(PropTags::Fridge)));
  door->SetPaint({}, {1, 0, 0, 1});
  EXPECT_EQ(ColorOf(*body->RootPaintable()), Color(1, 0, 0, 1));

  const Ref<IPaintable> lone =
      PutObject("Door", R"({ "components": { "PaintableDelegateComponent": {} } })").GetComponent<IPaintable>();
  EXPECT_FALSE(lone->RootPaintable());
  lone->PreviewPaint({}, {1, 0, 0, 1});
}

TEST_F(PaintTest, ARoomKeepsItsPaintByItsOwnName) {
  const std::string id = R"("PaintableID": "KitchenWall", )";
  SaveManager& saves = SaveManager::Instance();
  const auto saved = [&](const char* what) {
    return saves.Load("SavablePaintable_KitchenWall_" + std::string(what), "none");
  };
  PaintableTarget& wall = Put("SavablePaintableComponent", {}, id);
  wall.SetPaint({}, {0x8D / 255.0f, 0xB6 / 255.0f, 0xCA / 255.0f, 0.5f});
  EXPECT_EQ(saved("COLOR"), "#8DB6CA");
  EXPECT_THAT(saved("GUID"), IsEmpty());
  wall.ClearPaint();
  EXPECT_THAT(saved("COLOR"), IsEmpty());
}

// Of a damaged save, or one from a later version.
TEST_F(PaintTest, PaintThatThereIsNotLeavesTheFirstLook) {
  struct Lines : Object {
    std::vector<std::string> Texts;
    Lines() {
      Log::Written.Add(this, [this](const LogLine& line) { Texts.push_back(line.Text); });
    }
  };
  const std::string unknown = "0123456789abcdef0123456789abcdef";
  const std::pair<std::string, std::string> saved[] = {
      {"", "#zz"}, {"", "#12345G"}, {"curtain", "#FFFFFFFF"}, {unknown, "#FFFFFFFF"}};
  for (const auto& [texture, color] : saved) {
    SCOPED_TRACE(texture + ' ' + color);
    const Lines lines;
    const auto data = std::make_shared<GenericData>();
    data->Set("Wall_PAINTABLE_DATA_GUID_KEY", texture);
    data->Set("Wall_PAINTABLE_DATA_COLOR_KEY", color);
    PaintableTarget& wall = Put("PaintableComponent", data);
    Game.Frames(3);
    EXPECT_EQ(lines.Texts.size(), 1) << testing::PrintToString(lines.Texts);
    EXPECT_EQ(MaterialOf(wall, 0), Wood);
    wall.PreviewPaint({}, {1, 0, 0, 1});
    wall.ClearPreview();
    EXPECT_EQ(MaterialOf(wall, 0), Wood);
    EXPECT_EQ(data->Get<std::string>("Wall_PAINTABLE_DATA_COLOR_KEY"), color) << "a later version may know it";
  }
}

TEST_F(PaintTest, ASurfaceWithNothingToSeeSaysSo) {
  SceneObject& wall = PutObject("Wall", R"({ "components": { "PaintableTarget": {} } })");
  std::string error;
  Log::Written.Add(&wall, [&](const LogLine& line) { error = line.Text; });
  wall.GetComponent<PaintableTarget>()->SetPaint({}, {1, 0, 0, 1});
  EXPECT_EQ(error, "No renderers set for the IPaintable Wall.");
}
