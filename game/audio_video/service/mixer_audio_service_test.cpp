/*
 * Checks the service through frames of 1/60 s: lending and reporting, 3D sounds that go with their
 * thing, limited loops, loops with a beginning and an end, pauses from two sides, fades, and
 * players that share a sound. The fixture registers a fresh service with one mixer and counts the
 * ends it reports, so a test can play something, run more or fewer frames than the clip lasts, and
 * compare that count.
 */
#include "game/audio_video/service/mixer_audio_service.h"

#include <gtest/gtest.h>

#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "authored/node_text.h"
#include "device/app.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"

struct AudioServiceTest : testing::Test {
  AudioFixture Sound;
  Mistakes None;
  AudioService& Service = AudioService::Create({AudioMixer::Make(
      "main",
      *ParseAuthored(
          R"({ "groups": { "Master": { "StageSFX": {}, "BackgroundMusic": {} } }, "levels": { "BackgroundMusic": -20 } })",
          "", None))});
  // Tap lasts 0.1 s, six frames, and Song 2 s; the frame counts below have to be read against
  // these.
  const Handle<AudioClip> Tap = AudioFixture::MakeClip("Tap", 4800), Song = AudioFixture::MakeClip("Song", 96000);
  int Ended = 0;

  AudioServiceTest() {
    CoreServices::Set<IAudioService>(Service);
    Service.PlaybackEnded.Add(&Service, [this] { ++Ended; });
  }
  Ref<AudioSource> PlayTap(Ref<AudioSource> settings = {}) { return Service.PlayAudio(Tap, "StageSFX", settings, 0); }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(1 / 60.0f);
  }
};

TEST_F(AudioServiceTest, SourcesAreLentUntilTheirEndIsTold) {
  const Ref<AudioSource> first = PlayTap(), second = PlayTap();
  EXPECT_FALSE(first == second);
  Service.Pause("Master");  // before the first sample
  Frames(20);
  // Both stay taken through 20 frames, over three times the length of Tap, so the third needs a
  // source of its own.
  const Ref<AudioSource> third = PlayTap();
  EXPECT_FALSE(third == first || third == second);
  EXPECT_EQ(Ended, 0);
  Service.Resume("Master");
  Frames(10);
  EXPECT_EQ(Ended, 3);
  // The pool is searched from the front, so the earliest source comes back first.
  EXPECT_TRUE(PlayTap() == first);
}

TEST_F(AudioServiceTest, ASoundThatGoesWithItsThingHasEnded) {
  SceneObject& cup = SceneObject::Create("Cup");
  auto& settings = cup.AddComponent<AudioSource>();
  settings.Settings.SpatialBlend = 1;
  const Ref<AudioSource> source = PlayTap(settings);
  EXPECT_TRUE(source->OwnObject().IsBelow(cup));
  // One frame is far less than Tap's 0.1 s, so the end reported below comes from destroying the
  // cup.
  Frames(1);
  DestroyNow(cup);
  Frames(1);
  EXPECT_EQ(Ended, 1);
}

TEST_F(AudioServiceTest, LimitedLoopsTakeTurns) {
  const auto begin = [&] {
    return Service.PlayLoopingAudio({.LoopClip = Tap, .ID = "tick", .MixerGroup = "StageSFX", .MaxConcurrent = 2});
  };
  // No frames are run here: muting and taking turns happen within the calls themselves.
  const auto first = begin(), second = begin(), third = begin(), fourth = begin();
  EXPECT_FALSE(second->LoopAudioSource->Mute);
  EXPECT_TRUE(third->LoopAudioSource->Mute && fourth->LoopAudioSource->Mute);
  fourth->Stop(0.1f);  // it was not heard, and is not while it goes
  EXPECT_TRUE(fourth->LoopAudioSource->IsPlaying() && fourth->LoopAudioSource->Mute);
  EXPECT_TRUE(third->LoopAudioSource->Mute);
  // A heard one leaves, so the third, now first in the queue, takes its place.
  first->Stop(0);
  EXPECT_FALSE(third->LoopAudioSource->Mute);
}

TEST_F(AudioServiceTest, ALoopHasABeginningAndAnEnd) {
  const auto loop = Service.PlayLoopingAudio({.LoopClip = Song, .BeginClip = Tap, .EndClip = Tap});
  Frames(12);  // 0.1 s of them are the beginning
  EXPECT_FALSE(loop->BeginAudioSource->IsPlaying());
  // Twelve frames are 0.2 s; less 0.1 s of beginning, the loop has run 0.1 s.
  EXPECT_NEAR(loop->LoopAudioSource->Time(), 0.1, 0.01);
  loop->Stop(0);
  EXPECT_TRUE(loop->LoopAudioSource->IsPlaying() && loop->LoopAudioSource->Clip() == Tap);
  Frames(12);
  EXPECT_FALSE(loop->LoopAudioSource->IsPlaying());
}

// Coming back does not end a pause that somebody else has asked for, nor the other way round.
TEST_F(AudioServiceTest, SoundsWaitForTheWindowAndForTheirGroup) {
  PlayTap();
  App::FocusChanged(false);
  // Resuming the group must not release the sound while focus is still away; in the second half
  // the group keeps it held after focus returns.
  Service.Pause("Master");
  Service.Resume("Master");
  Frames(20);
  EXPECT_EQ(Ended, 0);
  Service.Pause("Master");
  App::FocusChanged(true);
  Frames(20);
  EXPECT_EQ(Ended, 0);
  Service.Resume("Master");
  Frames(10);
  EXPECT_EQ(Ended, 1);
}

TEST_F(AudioServiceTest, FadesNeverGetLouderOnTheirWayOut) {
  const Ref<AudioSource> song = Service.PlayAudio(Song, "BackgroundMusic", {}, 0.5f);
  EXPECT_NEAR(song->Output->Gain(), 0.1f, 1e-4f);  // as the mixer says
  EXPECT_EQ(song->Settings.Volume, 0);
  Frames(15);
  EXPECT_NEAR(song->Settings.Volume, 0.5f, 0.05f);
  // The source is still fading in, so its volume must not jump to 1 first.
  Service.FadeOut("BackgroundMusic", 0.5f, false);
  EXPECT_NEAR(song->Settings.Volume, 0.5f, 0.05f);
  Frames(35);
  EXPECT_FALSE(song->IsPlaying());
  // The source may be the one just faded to 0; taking it resets the volume.
  const Ref<AudioSource> next = Service.PlayAudio(Song, "BackgroundMusic", {}, 0);
  EXPECT_EQ(next->Settings.Volume, 1);
}

// Two cups with the same collection: the end of one's clink is not the other's.
TEST_F(AudioServiceTest, PlayersOfOneSoundDoNotDisturbEachOther) {
  const Handle<AudioResourceAsset> clink = MakeAsset<AudioResourceAsset>("clink");
  clink->Resource().SetClip(Tap);
  const Handle<AudioCollectionAsset> clinks = MakeAsset<AudioCollectionAsset>("clinks");
  clinks->Resource().SetResources({clink});
  std::vector<Ref<AudioPlayer>> players;
  for (const char* name : {"Cup", "OtherCup"}) {
    players.emplace_back(SceneObject::Create(name).AddComponent<AudioPlayer>());
    SetField(*players.back(), "AudioAssets", std::vector<Handle<AudioAsset>>{clinks});
    SetField(*players.back(), "IgnorePlayCallsWhenAlreadyPlaying", true);
  }
  players[0]->PlayWithIndex(7);  // it has only just appeared
  Frames(1);
  EXPECT_EQ(Service.OwnObject().GetAllBelow<AudioSource>().size(), 0u);
  players[0]->PlayWithIndex(7);
  Frames(4);
  players[1]->PlayWithIndex(0);
  players[0]->PlayWithIndex(0);  // is busy
  EXPECT_EQ(Service.OwnObject().GetAllBelow<AudioSource>().size(), 2u);
  // The first Tap has now had eight frames and is over; the second has had four, and its player
  // still refuses a new call.
  Frames(4);
  EXPECT_EQ(Ended, 1);
  players[1]->PlayWithIndex(0);  // still is
  players[0]->PlayWithIndex(0);
  Frames(20);
  EXPECT_EQ(Ended, 3);
}
