#include "game/audio_video/stage_music/stage_music.h"

#include <gtest/gtest.h>

#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "game/audio_video/service/mixer_audio_service.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"

// A floor whose hall is entered through no room of its own. Its songs last two seconds.
struct StageMusicTest : testing::Test {
  AudioFixture Sound;
  std::map<std::string, Handle<AudioClip>> Songs;
  Mistakes None;
  AudioService& Service = AudioService::Create(
      {AudioMixer::Make("main", *ParseAuthored(R"({ "groups": { "Master": { "BackgroundMusic": {} } } })", "", None))});
  SceneObject* Floor = nullptr;

  struct Builder : TestObjectBuilder {
    std::map<std::string, Handle<AudioClip>>& Songs;
    explicit Builder(std::map<std::string, Handle<AudioClip>>& songs) : Songs(songs) {}
    Object* FindAsset(const Node& path, const ReferenceKind&) override { return Songs[std::string(path.Text())].Get(); }
  };

  StageMusicTest() {
    CoreServices::Set<IAudioService>(Service);
    for (const char* name : {"hall", "kitchen", "cafe"}) Songs[name] = AudioFixture::MakeClip(name, 96000);
  }

  void Enter(const std::string& room) {
    if (Floor) DestroyNow(*Floor);
    std::unique_ptr<SceneObject> floor = Builder(Songs).Make("Floor", R"({ "components": {
      "StageRegions": { "FallbackRoom": ")" + room + R"(" },
      "StageMusic": { "ToggleSelfAfterLoop": true, "LoopTimes": 2, "ExitsToLoadingScreen": false, "MusicEntries": [
        { "LoopClip": "hall" }, { "Name": "RegionKitchen", "LoopClip": "kitchen" },
        { "Name": "RegionGloamery", "LoopClip": "cafe" }, {}] } } })");
    Floor = &ObjectTree::Plant(std::move(floor), {});
    Run(0.1);
  }
  static void Run(double seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) FrameLoop::RunFrame(1 / 60.0f);
  }
  void Toggle() {
    Floor->GetComponent<StageMusic>()->ToggleMusic();
    Run(0.1);
  }
  // The song and its place, in tenths of a second.
  std::string Heard() const {
    for (const Ref<AudioSource> source : Service.OwnObject().Find("2DAudioSources")->GetComponents<AudioSource>())
      if (source->IsPlaying() && source->Settings.PlayOnActivation)  // what fades out has lost that
        return source->Clip()->Name() + " " + std::to_string(std::lround(source->Time() * 10));
    return "silence";
  }
};

TEST_F(StageMusicTest, EachRoomGreetsWithItsSongWhichGoesOnWhereItWasLeft) {
  Enter("RegionKitchen");
  EXPECT_EQ(Heard(), "kitchen 1");
  Run(1);
  Enter("RegionGloamery");
  EXPECT_EQ(Heard(), "cafe 1");
  Enter("RegionCorridor_MainFloor");
  EXPECT_EQ(Heard(), "hall 1");
  Enter("RegionKitchen");
  EXPECT_EQ(Heard(), "kitchen 12");
}

TEST_F(StageMusicTest, AfterTwoRoundsTheNextSongFollowsAndNeverSilence) {
  Enter("RegionGloamery");
  Run(3.3);
  EXPECT_EQ(Heard(), "cafe 14");
  Run(0.2);
  EXPECT_EQ(Heard(), "hall 1") << "before the old one begins again, and past the silence";
  Enter("RegionGloamery");
  EXPECT_EQ(Heard(), "cafe 1") << "nobody has chosen the other";
}

TEST_F(StageMusicTest, WhatAFingerChoosesStaysWithTheRoom) {
  Enter("RegionKitchen");
  Toggle();
  EXPECT_EQ(Heard(), "cafe 1");
  Toggle();
  EXPECT_EQ(Heard(), "silence");
  Run(5);
  Enter("RegionKitchen");
  EXPECT_EQ(Heard(), "silence");
  EXPECT_EQ(SaveManager::Instance().Load("RegionKitchen_StageMusic", 0), 3);
  Enter("RegionGloamery");
  EXPECT_EQ(Heard(), "cafe 2");
}
