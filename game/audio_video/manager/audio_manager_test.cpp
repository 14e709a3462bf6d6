#include "game/audio_video/manager/audio_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "audio/audio.h"
#include "audio/audio_fixture.h"

TEST(AudioManager, SoundsAreHeardTogetherOnAtMostTenSources) {
  AudioFixture sound;
  AudioManager& manager = AudioManager::Instance();
  const Handle<AudioClip> clip = AudioFixture::MakeClip("Tap", 9600);
  const auto loudest = [](auto play) {
    Audio::StartCapture();
    play();
    for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(1 / 60.0f);
    const std::vector<float> heard = Audio::StopCapture();
    return heard.empty() ? 0 : *std::max_element(heard.begin(), heard.end());
  };
  const float one = loudest([&] { manager.PlayUISFX(clip); });
  EXPECT_GT(one, 0.1f);
  EXPECT_NEAR(loudest([&] {
                manager.PlayUISFX(clip);
                manager.PlaySFX(clip);
              }),
              2 * one, 0.01f);
  manager.PlaySFX(clip);
  manager.MuteSFX(true);
  loudest([] {});  // what was on its way to the ears
  EXPECT_EQ(loudest([&] {
              manager.PlayUISFX(clip);
              manager.PlaySFX(clip);
            }),
            0);
  manager.MuteSFX(false);
  loudest([&] {
    for (int i = 0; i < 25; ++i) manager.PlaySFX(clip);
  });
  EXPECT_EQ(manager.OwnObject().GetComponents<AudioSource>().size(), 12u);  // one is for buttons, one for films
}
