/*
 * Checks that a dotted name is followed through both tables to a path, at one level and deeper.
 */
#include "game/content/downloads/content_layout.h"

#include <gtest/gtest.h>

#include "assets/asset_fixture.h"
#include "game/core/game_run_fixture.h"

TEST(ContentLayoutTest, LeadsFromWhatIsWantedToItsPath) {
  AssetFixture assets;
  assets.AddData("Configs/DLCPaths", R"({"Metadata": {"Version": "1.0"}, "HERO": "hero.bundle", "NOBODY": ""})");
  assets.AddData("Configs/DLCStructure",
                 R"({"Top": "HERO", "Characters": {"Hero": "HERO", "Nobody": "NOBODY", "Deep": {"Hero": "HERO"},
                    "Lost": "ELSEWHERE", "Count": 3}})");
  assets.Use();
  const GameRun game;
  FileManager::Load();
  EXPECT_EQ(FileManager::GetPath("Characters.Hero"), "hero.bundle");
  EXPECT_EQ(FileManager::GetPath("Characters.Deep.Hero"), "hero.bundle");
  // Each ends empty for its own reason: it stands outside a group, has an empty path, leads to an
  // unlisted key, is a number, is a group, or names nothing.
  for (const char* key : {"Top", "Characters.Nobody", "Characters.Lost", "Characters.Count", "Characters", ""})
    EXPECT_EQ(FileManager::GetPath(key), "") << key;
}
