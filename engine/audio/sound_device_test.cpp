#include <gtest/gtest.h>

#include <filesystem>
#include <random>
#include <thread>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "data/files.h"

namespace {
// A card that writes what it gets into a file, at its own pace.
struct SoundDeviceTest : testing::Test {
  SoundDeviceTest() {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", File.c_str(), 1);
  }
  ~SoundDeviceTest() override { std::filesystem::remove(File); }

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
  const std::optional<Bytes> heard = Files::Read(File);
  ASSERT_TRUE(heard);
  std::vector<float> left(heard->size() / 8);
  for (size_t i = 0; i < left.size(); ++i) std::memcpy(&left[i], &(*heard)[8 * i], sizeof(float));
  auto place = left.begin();
  for (const std::vector<float>& line : lines) {
    place = std::search(place, left.end(), line.begin(), line.end());
    ASSERT_NE(place, left.end()) << "a line of " << line.size() << " samples is not whole";
    place += int64_t(line.size());
  }
}
}  // namespace
