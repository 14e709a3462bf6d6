/*
 * Checks from which day a dated notice is due, under which key its confirmation is saved, and that
 * confirming it is remembered. The clock is fixed at noon on 6 June 2026, and each case reloads
 * the same configuration with another "Update" part. The configuration of the last case stays
 * loaded for the checks after the loop.
 */
#include <gmock/gmock.h>

#include "game/core/game_run_fixture.h"
#include "game/grownups/legal/legal_requirements_manager.h"
#include "game/persistence/saves/save_manager.h"

TEST(LegalRequirements, ADatedNoticeIsDueFromItsDayOnUntilItIsConfirmed) {
  GameRun game;
  SaveManager::PrewarmInstance();
  DateTime::SetClock([] { return *DateTime::FromDate(2026, 6, 6, 12); });
  MakeAsset<LegalInitializer>()->Initialize();
  const LegalPopupConfiguration& legal = *LegalRequirementsManager::Configuration();
  // Repeats the date comparison of ShouldShowUpdate by itself, because that method also asks for
  // translated words, which this notice lacks.
  const auto isDue = [&] { return DateTime::Now().ToLocal().Date() >= legal.UpdateNoticeDate(); };
  const struct {
    const char *Update, *Key;
    bool IsDue;
  } cases[] = {
      {R"({})", "", true},
      {R"({ "NoticeDate": "2026-06-06" })", "Update-2026-06-06", true},
      {R"({ "NoticeDate": "2026-06-07" })", "Update-2026-06-07", false},
      {R"({ "NoticeDate": "soon" })", "Update-soon", true},
  };
  for (const auto& [update, key, expected] : cases) {
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(R"({ "Enabled": true, "UseNewPopup": true, "MessageKey": "M", "Update": )" +
                          std::string(update) + "}");
    LegalRequirementsManager::Configuration()->Reload(file);
    EXPECT_EQ(isDue(), expected) << update;
    EXPECT_EQ(legal.GetCurrentUpdateSaveKey(), key);
    EXPECT_FALSE(LegalRequirementsManager::ShouldShowUpdate()) << "it has no words";
  }
  EXPECT_FALSE(LegalRequirementsManager::HasSeenLegalPrompt());
  LegalRequirementsManager::SaveLastShown();
  EXPECT_TRUE(LegalRequirementsManager::HasSeenLegalPrompt());
  // "soon" comes from the last case, whose key SaveLastShown has just marked.
  EXPECT_TRUE(SaveManager::Instance().Load("Update-soon", false));
  // The clock is shared, so the fixed time must not stay behind for other tests.
  DateTime::SetClock({});
}
