#include "game/audio_video/manager/audio_manager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "device/device.h"
#include "device/host.h"
#include "game/audio_video/manager/audio_route_listener.h"

struct AudioManagerTest : testing::Test {
  AudioFixture Sound;
  AudioManager& Manager = AudioManager::Instance();

  static void Run(float seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) FrameLoop::RunFrame(1 / 60.0f);
  }
  template <class F>
  static float Loudest(F play, float seconds = 0.34f) {
    Audio::StartCapture();
    play();
    Run(seconds);
    const std::vector<float> heard = Audio::StopCapture();
    return heard.empty() ? 0 : *std::max_element(heard.begin(), heard.end());
  }
};

TEST_F(AudioManagerTest, SoundsAreHeardTogetherOnAtMostTenSources) {
  const Handle<AudioClip> clip = AudioFixture::MakeClip("Tap", 9600);
  const float one = Loudest([&] { Manager.PlayUISFX(clip); });
  EXPECT_GT(one, 0.1f);
  EXPECT_NEAR(Loudest([&] {
                Manager.PlayUISFX(clip);
                Manager.PlaySFX(clip);
              }),
              2 * one, 0.01f);
  Manager.PlaySFX(clip);
  Manager.MuteSFX(true);
  Loudest([] {});  // what was on its way to the ears
  EXPECT_EQ(Loudest([&] {
              Manager.PlayUISFX(clip);
              Manager.PlaySFX(clip);
            }),
            0);
  Manager.MuteSFX(false);
  Loudest([&] {
    for (int i = 0; i < 25; ++i) Manager.PlaySFX(clip);
  });
  EXPECT_EQ(Manager.OwnObject().GetComponents<AudioSource>().size(), 14u);  // four have other tasks
}

TEST_F(AudioManagerTest, SongsFadeOverAndComeBack) {
  const Handle<AudioClip> morning = AudioFixture::MakeClip("Morning", 480000),
                          evening = AudioFixture::MakeClip("Evening", 480000);
  Manager.PlayMusic(morning);
  Run(0.5f);
  const Ref<AudioSource> first = Manager.PlayingMusicAudioSource();
  EXPECT_NEAR(first->Settings.Volume, 0.5f, 0.05f);
  Run(1);
  Manager.PlayMusic(morning);
  EXPECT_EQ(first->Settings.Volume, 1);  // it plays already

  Manager.PlayMusic(evening);
  Run(0.5f);
  EXPECT_TRUE(first->IsPlaying());
  EXPECT_TRUE(Manager.PlayingMusicClip() == evening);
  Manager.PlayMusic(morning);  // which is going
  Run(1.5f);
  EXPECT_TRUE(Manager.PlayingMusicClip() == morning);
  EXPECT_TRUE(first->IsPlaying());
  EXPECT_EQ(first->Settings.Volume, 1);

  Manager.PlayMusic(evening, {.CrossFade = false, .Volume = 0.5f});
  Run(1.5f);
  EXPECT_EQ(Manager.PlayingMusicAudioSource()->Settings.Volume, 0.5f);
  Manager.StopMusic();
  Run(1.5f);
  EXPECT_FALSE(Manager.IsPlayingMusic());
}

TEST_F(AudioManagerTest, WhatIsMutedStaysSilentAlsoInMidFade) {
  int told = 0;
  Manager.OnMusicStatusChanged.Add(&Manager, [&] { ++told; });
  const Handle<AudioClip> song = AudioFixture::MakeClip("Song", 480000), rain = AudioFixture::MakeClip("Rain", 96000);
  Manager.PlayMusic(song);
  Manager.PlayUIMusic(rain);
  Manager.PlayLoopingSFX("Rain", {.LoopClip = rain});
  Run(0.3f);
  Manager.MuteMusic(true);
  Manager.MuteMusic(true);
  Manager.MuteSFX(true);
  Run(0.1f);  // what was on its way to the ears
  EXPECT_EQ(Loudest([] {}, 1.5f), 0);
  EXPECT_EQ(told, 1);
  EXPECT_GT(Loudest([&] { Manager.MuteMusic(false); }), 0.2f);
}

TEST_F(AudioManagerTest, LoopsEndHoweverOftenTheyAreAskedFor) {
  const Handle<AudioClip> rain = AudioFixture::MakeClip("Rain", 96000), drop = AudioFixture::MakeClip("Drop", 9600);
  Manager.PlayLoopingSFX("Rain", {.LoopClip = rain, .Volume = 0.8f});
  Run(1.1f);
  Manager.StopLoopingSFX("Rain");
  Run(0.5f);
  Manager.PlayLoopingSFX("Rain", {.LoopClip = rain, .Volume = 0.8f});  // in mid fade
  Run(1.5f);
  EXPECT_TRUE(Manager.IsLoopingSFXPlaying("Rain"));
  Manager.StopLoopingSFX("Rain");
  Run(1.1f);
  EXPECT_FALSE(Manager.IsLoopingSFXPlaying("Rain"));

  Manager.PlayLoopingSFX("Tap", {.LoopClip = rain, .BeginClip = drop, .EndClip = drop, .FadeIn = false});
  Run(0.5f);
  Manager.StopLoopingSFX("Tap", false);
  EXPECT_GT(Loudest([] {}, 0.1f), 0.1f);  // its end
  Run(0.3f);
  EXPECT_FALSE(Manager.IsLoopingSFXPlaying("Tap"));
}

TEST_F(AudioManagerTest, MusicStepsBackUnderASound) {
  const Handle<AudioClip> song = AudioFixture::MakeClip("Song", 480000), bell = AudioFixture::MakeClip("Bell", 144000);
  Manager.PlayMusic(song, {.CrossFade = false});
  Run(0.1f);
  const Ref<AudioSource> music = Manager.PlayingMusicAudioSource();
  Manager.PlaySFXWithMusicDucking(bell, 0.2f, 1);
  Run(1);
  EXPECT_EQ(music->Settings.Volume, 0.2f);
  Run(2.1f);
  EXPECT_EQ(music->Settings.Volume, 1);
  Manager.DuckMusic(0.2f, 1, 0);
  Run(0.1f);
  EXPECT_EQ(music->Settings.Volume, 1);
  const double place = music->Time();
  Manager.FadeMusicVolume(1, 0.4f);
  Run(1.1f);
  EXPECT_EQ(music->Settings.Volume, 0.4f);
  EXPECT_GT(music->Time(), place);
}

TEST_F(AudioManagerTest, AVoiceTellsItsEnd) {
  int ended = 0;
  Manager.VOSFXComplete = [&] { ++ended; };
  const Handle<AudioClip> hello = AudioFixture::MakeClip("Hello", 24000);
  Manager.PlayVOSFX(hello);
  ended = 0;
  Run(0.3f);
  EXPECT_EQ(ended, 0);
  Run(0.4f);
  EXPECT_EQ(ended, 1);
  Manager.PlayVOSFX(hello);
  Manager.EnableVO(false);
  Manager.PlayVOSFX(hello);
  EXPECT_FALSE(Manager.IsVOSFXPlaying());
  Manager.VOSFXComplete = {};
}

TEST_F(AudioManagerTest, VolumesKeepToTheirRange) {
  Manager.MusicVolume = 0.5f;
  Manager.MusicVolume = 1.5f;
  Manager.SFXVolume = -1;
  Manager.VOSFXVolume = 1.5f;
  Manager.FadeTime = 3;
  Manager.FadeTime = 0;
  EXPECT_EQ(Manager.MusicVolume, 0.5f);
  EXPECT_EQ(Manager.SFXVolume, 1);
  EXPECT_EQ(Manager.VOSFXVolume, 1);
  EXPECT_EQ(Manager.FadeTime, 3);
  Manager.ResetFadeTime();
  EXPECT_EQ(Manager.FadeTime, 1);
  EXPECT_EQ(AudioManager::ParseFloat("1,5"), 15);
  EXPECT_THROW(AudioManager::ParseFloat("loud"), FormatError);
}

TEST_F(AudioManagerTest, HeadphonesAreToldOnce) {
  AudioRouteListener& listener = AudioRouteListener::Instance();
  Run(0.1f);
  std::string told;
  listener.OnAudioRouteChanged.Add(&listener, [&](const std::string& route) { told += route + " "; });
  for (const char* route : {AudioRouteListener::HeadphonesRoute, AudioRouteListener::SpeakerRoute}) {
    Host::Current().Device->SpeakerRoute.Fix(route);
    Run(0.1f);
  }
  EXPECT_EQ(told, "Headphones Speaker ");
}
