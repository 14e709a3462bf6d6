#include <gmock/gmock.h>

#include <set>

#include "assets/assets.h"
#include "audio/audio_clip.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/doll_voice.h"
#include "game/touch/pointer_trigger.h"
#include "object/type.h"
#include "tests/screens/packed_game.h"

using testing::Each;
using testing::HasSubstr;

TEST(Narrator, LeavesOutALineWithoutAClipAndSaysTheNext) {
  const PackedGame game({.Without = "voices/narrator/NarratorKitchen"});
  VoiceoverManager& manager = VoiceoverManager::Instance();
  manager.Stop();
  std::string told;
  VoiceoverManager::VoiceoverStarted.Add(&manager, [&](const ManagedVoiceover& voiceover) {
    told += (voiceover.IsIgnored() ? "no " : "") + voiceover.Resource->Name() + " ";
  });
  for (const char* line : {"Voiceovers/NarratorKitchen", "Voiceovers/NarratorHall"}) {
    manager.Play(Packaged::Find<VoiceoverResource>(line));
    PackedGame::Frames(10);
  }
  EXPECT_EQ(told, "no NarratorKitchen NarratorHall ");
}

TEST(Narrator, FindsVoicesInTheBundleOfTheLanguage) {
  const PackedGame game({});
  const Handle<VoiceoverResource> line(Types::Find("AssetBundleVoiceover")->Make<VoiceoverResource>().release());
  line->SetName("NarratorFridge_1");
  const Handle<AudioClip> clip = line->FindClip();
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->Samples(), Packaged::Find<AudioClip>("voices/narrator/NarratorFridge_1")->Samples());
}

// Who has lost a clip, or every one of its greetings, stays silent, and plays on.
TEST(Dolls, AnswerWithoutAVoiceToo) {
  for (const char* without : {"voices/stonar/greeting_1", "voices/stonar/greeting"}) {
    SCOPED_TRACE(without);
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
    PackedGame::Frames(60);
    const Ref<CharacterHandler> doll =
        PackedGame::Put("dolls/stonar/stonar", {0, 0, 0.2f}).GetBelow<CharacterHandler>();
    PackedGame::Frames(60);
    const Ref<DollVoice> voice = doll->GetComponent<DollVoice>();
    const Ref<PointerTrigger> trigger = doll->GetComponent<PointerTrigger>();
    for (int taps = 0; taps < 2; ++taps) {
      const int before = voice->SaidSoFar();
      trigger->Clicked(trigger, nullptr);
      EXPECT_EQ(voice->SaidSoFar(), before + 1);
      std::set<std::string> states;
      for (int frame = 0; frame < 600; ++frame) {
        PackedGame::Frames(1);
        states.insert(doll->StateName());
      }
      EXPECT_TRUE(states.contains("CharacterIdleBreakState"));
      EXPECT_EQ(states.count("CharacterIdleState"), 1u);
    }
    EXPECT_THAT(game.Errors, Each(HasSubstr("greeting")));
  }
}
