// The place where clothes are made, in the whole game.
#include <gmock/gmock.h>

#include "game/characters/designs/open_clothing_designer.h"
#include "game/characters/designs/saved_designs.h"
#include "tests/screens/packed_game.h"

using ::testing::SizeIs;

TEST(DesignerScreenTest, ADamagedCutIsToldOnceAndAnotherCanBeChosen) {
  PackedGame game({.StartScene = "MainFloor", .Without = "clothes/designs/jumper.glb#Jumper"});
  game.Frames(60);
  OpenClothingDesigner("Howlina", "GO_TO_MAIN_FLOOR");
  ASSERT_EQ(game.Settle(), "CLOTHING_DESIGNER");
  game.Frames(60);
  // The second tap on the same damaged cut must not report it again.
  for (int i = 0; i < 2; ++i) {
    game.Tap("Cells/Jumper");
    game.Frames(120);
  }
  EXPECT_THAT(game.Errors, SizeIs(1));
  game.Tap("Cells/Dress");
  game.Frames(120);
  // Moving on to the colours proves that the designer still works after the failure.
  game.Tap("GoOn");
  game.Frames(120);
  EXPECT_TRUE(game.Find("Cells/E98B6FFF"));
  // The first Back returns from the colours to the cuts, the second leaves the designer.
  game.Tap("SafeArea/Back");
  game.Frames(120);
  game.Tap("SafeArea/Back");
  game.Frames(120);
  EXPECT_EQ(game.Settle(), "MAIN_FLOOR");
}

TEST(DesignerScreenTest, ADressIsKeptWithoutStudioAndWithoutHanger) {
  for (const char* without : {"scenes/GarmentCapture", "designer/Hangs"}) {
    // A new game for each missing asset; finding exactly one design at the end also shows that
    // none came over from the run before.
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    game.Frames(60);
    OpenClothingDesigner("Howlina", "GO_TO_MAIN_FLOOR");
    ASSERT_EQ(game.Settle(), "CLOTHING_DESIGNER") << without;
    game.Frames(60);
    // The four GoOn taps accept each step as offered, without choosing a dye or print.
    for (const char* path : {"Cells/Dress", "GoOn", "GoOn", "GoOn", "GoOn"}) {
      game.Tap(path);
      game.Frames(120);
    }
    game.Frames(120);
    game.Tap("GoOn");
    game.Frames(200);
    EXPECT_EQ(game.Settle(), "MAIN_FLOOR") << without;
    EXPECT_THAT(SavedDesigns::All(), SizeIs(1)) << without;
    // The missing asset may be reported once, but the dress must be kept regardless.
    EXPECT_LE(game.Errors.size(), 1u) << without << ::testing::PrintToString(game.Errors);
  }
}
