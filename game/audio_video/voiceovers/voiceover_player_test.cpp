/*
 * Triggers lines frame by frame and checks which triggers are followed, written as one digit each.
 * The fixture runs the start hooks before each test, since the counts and the last end time are
 * static and would carry over. Lines that must not count together get different names, because
 * counts go by name.
 */
#include "game/audio_video/voiceovers/voiceover_player.h"

#include <gtest/gtest.h>

#include <cmath>

#include "audio/audio_fixture.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/authored_object_fixture.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/persistence/saves/save_manager.h"

using Rules = VoiceoverPlayer::TriggerSetup;

// Gives the same clip whatever is asked for; a test takes it away to get a line that nobody hears.
struct ToldLine : VoiceoverResource {
  Handle<AudioClip> Clip = AudioFixture::MakeClip("Clip", 4800);
  Handle<AudioClip> FindClip(std::string_view) override { return Clip; }
};

struct VoiceoverPlayerTest : testing::Test {
  AudioFixture Sound;
  // Play refuses every line while there is no manager, so it has to be there first.
  VoiceoverPlayerTest() {
    StartHook::Run(StartHook::BeforeFirstScene);
    VoiceoverManager::PrewarmInstance();
  }
  static void Run(float seconds) {
    // Rounded, as 0.1f * 60 need not be exactly 6.
    for (int i = 0; i < std::lround(seconds * 60); ++i) FrameLoop::RunFrame(1 / 60.0f);
  }
  // 1 for each trigger that was followed; `seconds` lie between them.
  static std::string Turns(const Rules& setup, const Handle<VoiceoverResource>& line, int count, float seconds = 6) {
    std::string turns;
    for (int i = 0; i < count; ++i) {
      turns += VoiceoverPlayer::Play(setup, line) ? '1' : '0';
      Run(seconds);
    }
    return turns;
  }
};

TEST_F(VoiceoverPlayerTest, CountsDecideWhoseTurnItIs) {
  const struct {
    const char* What;
    Rules Given;
    const char* Turns;
  } rows[] = {{"each time", {}, "1111111"},
              {"the third", {.PlayEveryTrigger = false, .PlayOnSpecificCount = 3}, "0010000"},
              {"one of three", {.PlayEveryTrigger = false, .PlayOnceEveryXTimes = 3}, "1001001"},
              {"twice a visit", {.TriggerPerStageLoad = true, .MaxTriggerPerStageLoad = 2}, "1100000"},
              {"twice a run", {.TriggerPerSession = true, .MaxTriggerPerSession = 2}, "1100000"},
              {"a cap that is not switched on", {.MaxTriggerPerSession = 0}, "1111111"},
              {"each ten seconds", {.TriggerCooldown = 10}, "1010101"},
              {"once in a lifetime", {.PlayOncePerLifetime = true}, "1000000"},
              {"only where nobody is", {.RoomRestrictions = {RegionTrackingTags::RegionKitchen}}, "0000000"}};
  // Seven seconds outlast the peace, so only the row's own rule refuses. With a cooldown of ten,
  // triggers at 0, 7 and 14 seconds give 1, 0, 1.
  for (const auto& row : rows) EXPECT_EQ(Turns(row.Given, MakeAsset<ToldLine>(row.What), 7), row.Turns) << row.What;
  EXPECT_EQ(SaveManager::Instance().Load("once in a lifetime", 0), 1);
}

TEST_F(VoiceoverPlayerTest, AfterALineThereIsPeaceForFiveSeconds) {
  const auto line = MakeAsset<ToldLine>("Line"), missing = MakeAsset<ToldLine>("Missing");
  missing->Clip = nullptr;
  EXPECT_EQ(Turns({}, missing, 2, 0.1f), "11");  // nobody heard it
  // The peace runs from the end of the line, not from its start: triggers two to six fall into it,
  // and the seventh is past it.
  EXPECT_EQ(Turns({}, line, 7, 1), "1000001");
  EXPECT_EQ(Turns({.IgnoreGlobalCooldown = true}, line, 2, 1), "11");
}

TEST_F(VoiceoverPlayerTest, ANewVisitBeginsToCountAnewAndARunGoesOn) {
  SceneObject& floor = PutObject("Floor", R"({ "components": { "VoiceoverPlayerStageMonitor": {} } })");
  const auto corner = MakeAsset<ToldLine>("Corner"), welcome = MakeAsset<ToldLine>("Welcome");
  const Rules perVisit{.TriggerPerStageLoad = true, .MaxTriggerPerStageLoad = 1},
      perRun{.TriggerPerSession = true, .MaxTriggerPerSession = 1};
  EXPECT_EQ(Turns(perVisit, corner, 2) + Turns(perRun, welcome, 2), "1010");
  DestroyNow(floor);
  // The corner's count began anew, so 10; the welcome already had its one trigger in this run, so
  // 00.
  EXPECT_EQ(Turns(perVisit, corner, 2) + Turns(perRun, welcome, 2), "1000");
}
