// What swaps show, and that nobody else's materials change with them.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/swaps/color_swap.h"

namespace {
// Three parts under one swap: A and B share Glow while C alone has Wood, so that both sharing and
// separation can be seen.
struct SwapsTest : testing::Test {
  GameRun Game;
  const Handle<Material> Glow = MakeAsset<Material>("Glow"), Wood = MakeAsset<Material>("Wood");
  SceneObject& Thing = PutObject("Thing", R"({
    "components": { "ColorSwap": { "RendererDatas": [{ "Renderer": "A" }, { "Renderer": "B" }, { "Renderer": "C" }], "Colors": ["#FF0000", "#00FF00"] } },
    "children": { "A": { "components": { "MeshRenderer": {} } }, "B": { "components": { "MeshRenderer": {} } }, "C": { "components": { "MeshRenderer": {} } } } })");
  // Has to be declared after Thing, as members are set up in the order of their declaration.
  ColorSwap& Swap = *Thing.GetComponent<ColorSwap>();

  SwapsTest() {
    for (const char* name : {"A", "B"}) PartOf(name).SetMaterials({Glow});
    PartOf("C").SetMaterials({Wood});
  }
  Renderer& PartOf(const char* name) const { return *Thing.Find(name)->GetComponent<Renderer>(); }
  Handle<Material> Of(const char* name) const { return PartOf(name).Materials()[0]; }
};
}  // namespace

TEST_F(SwapsTest, OneCopyServesAllWhoShareAMaterialAndIsUsedAgain) {
  Swap.SetColorIndex(0);
  const Handle<Material> copy = Of("A");
  EXPECT_NE(copy, Glow);
  EXPECT_EQ(copy, Of("B"));
  EXPECT_NE(copy, Of("C"));
  EXPECT_EQ(copy->Get<Color>("_Color"), Color(1, 0, 0, 1));
  // The shared material itself must not have turned red.
  EXPECT_NE(Glow->Get<Color>("_Color"), Color(1, 0, 0, 1));
  Swap.ResetColor();
  EXPECT_EQ(Of("A"), Glow);
  EXPECT_EQ(Of("C"), Wood);
  // Colors has two entries, so 2 is the first index out of range, and the parts stay as they were
  // after the reset.
  Swap.SetColorIndex(2);
  EXPECT_EQ(Of("A"), Glow) << "there is no such colour";
  Swap.SetColorIndex(1);
  // The copy made for red was kept through the reset and is now painted green, instead of a second
  // one being made.
  EXPECT_EQ(Of("B"), copy);
  EXPECT_EQ(copy->Get<Color>("_Color"), Color(0, 1, 0, 1));
}
