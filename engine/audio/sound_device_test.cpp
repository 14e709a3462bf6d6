#include <SDL.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/filters.h"
#include "audio/sound_mix.h"
#include "data/files.h"

namespace {
// A card that writes what it gets into a file, at its own pace.
struct SoundDeviceTest : testing::Test {
  SoundDeviceTest() {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", File.c_str(), 1);
  }
  ~SoundDeviceTest() override { std::filesystem::remove(File); }

  // The left ear's samples.
  std::vector<float> Heard() const {
    const Bytes heard = Files::Read(File).value_or(Bytes());
    std::vector<float> left(heard.size() / 8);
    for (size_t i = 0; i < left.size(); ++i) std::memcpy(&left[i], &heard[8 * i], sizeof(float));
    return left;
  }

  const std::string File = std::filesystem::temp_directory_path() / ("heard" + std::to_string(getpid()) + ".raw");
};

TEST_F(SoundDeviceTest, EveryLineIsWholeWhateverTheFramesLast) {
  std::vector<std::vector<float>> lines;
  {
    AudioFixture audio({.Stepped = false});
    AudioSource& narrator = SceneObject::Create("Narrator").AddComponent<AudioSource>();
    FrameLoop::RunMeasuredFrame();
    ASSERT_TRUE(Audio::HasDevice());
    std::mt19937 random(11);
    for (const int64_t length : {9000, 14001, 4805, 21003, 12007}) {
      const Handle<AudioClip> line = audio.MakeClip("line", length);
      lines.push_back(line->Open().Decoded->Samples);
      narrator.SetClip(line);
      narrator.Play();
      narrator.StopAt(Audio::Now() + line->Length());
      while (narrator.IsPlaying()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(random() % 4 ? 2 + random() % 15 : 200));
        FrameLoop::RunMeasuredFrame();
      }
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the last is on its way
  }
  const std::vector<float> left = Heard();
  auto place = left.begin();
  for (const std::vector<float>& line : lines) {
    place = std::search(place, left.end(), line.begin(), line.end());
    ASSERT_NE(place, left.end()) << "a line of " << line.size() << " samples is not whole";
    place += int64_t(line.size());
  }
}

// Its card is a pipe that breaks when nobody reads it any more.
TEST_F(SoundDeviceTest, ALineGoesOnWithoutTheCardAndWithTheNextOne) {
  signal(SIGPIPE, SIG_IGN);
  const std::string pipe = File + ".pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  setenv("SDL_DISKAUDIOFILE", pipe.c_str(), 1);
  std::thread reader([&] {
    std::ifstream card(pipe, std::ios::binary);
    std::vector<char> heard(size_t(SoundRate) / 4 * 2 * sizeof(float));
    card.read(heard.data(), std::streamsize(heard.size()));
  });
  std::vector<float> line;
  {
    AudioFixture audio({.Stepped = false});
    const Handle<AudioClip> clip = audio.MakeClip("line", 2 * SoundRate);
    line = clip->Open().Decoded->Samples;
    AudioSource& narrator = SceneObject::Create("Narrator").AddComponent<AudioSource>();
    narrator.SetClip(clip);
    double last = 0;
    const auto frame = [&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      FrameLoop::RunMeasuredFrame();
      if (!narrator.IsPlaying()) return;
      EXPECT_GE(narrator.Time(), last);
      EXPECT_LT(narrator.Time(), last + 0.15);
      last = narrator.Time();
    };
    frame();
    ASSERT_TRUE(Audio::HasDevice());
    setenv("SDL_DISKAUDIOFILE", "/missing/card", 1);
    narrator.Play();
    while (Audio::HasDevice() && narrator.IsPlaying()) frame();
    EXPECT_TRUE(narrator.IsPlaying()) << "the card was pulled out in the middle of the line";
    for (int i = 0; i < 10; ++i) frame();

    setenv("SDL_DISKAUDIOFILE", File.c_str(), 1);
    SDL_Event added{};
    added.type = SDL_AUDIODEVICEADDED;
    SDL_PushEvent(&added);
    frame();
    EXPECT_TRUE(Audio::HasDevice());
    Audio::Suspend();
    const double place = narrator.Time();
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_NEAR(narrator.Time(), place, 0.03) << "held in the background";
    Audio::Resume();
    while (narrator.IsPlaying()) frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  reader.join();
  std::filesystem::remove(pipe);
  const std::vector<float> heard = Heard();
  EXPECT_NE(std::search(heard.begin(), heard.end(), line.end() - SoundRate / 2, line.end()), heard.end());
}

TEST_F(SoundDeviceTest, FiltersGoWhileTheyAreHeard) {
  setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
  setenv("SDL_DISKAUDIODELAY", "0", 1);  // as fast as it can
  AudioFixture audio({.Stepped = false});
  AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
  source.SetClip(audio.MakeClip("tone", 9000));
  source.Loop = true;
  source.Play();
  for (int i = 0; i < 1000; ++i) {
    LowPassFilter& filter = source.OwnObject().AddComponent<LowPassFilter>();
    FrameLoop::RunMeasuredFrame();
    if (i % 3) FrameLoop::RunMeasuredFrame();
    DestroyNow(filter);
  }
  EXPECT_TRUE(source.IsPlaying());
  unsetenv("SDL_DISKAUDIODELAY");
}
}  // namespace
