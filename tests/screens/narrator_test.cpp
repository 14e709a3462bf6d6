#include <gmock/gmock.h>

#include "assets/assets.h"
#include "audio/audio_clip.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "object/type.h"
#include "tests/screens/packed_game.h"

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
