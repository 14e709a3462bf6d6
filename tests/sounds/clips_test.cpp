// All that the game can be heard by.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "assets/assets.h"
#include "audio/audio_clip.h"
#include "data/files.h"
#include "loop/session.h"

namespace {
constexpr int Rate = 48000;

struct Group {
  const char* Folder;
  double Softest, Loudest;  // LUFS, over the loudest 0.4 s
};
constexpr Group Groups[] = {{"sounds", -37, -14}, {"voices", -23, -16}, {"music", -20, -15}};

// How ears weigh frequencies (ITU-R BS.1770).
class Ear {
 public:
  double Hear(double sample) { return _bass.Pass(_head.Pass(sample)); }

 private:
  struct Filter {
    double B0, B1, B2, A1, A2, First = 0, Second = 0;
    double Pass(double in) {
      const double out = B0 * in + First;
      First = B1 * in - A1 * out + Second;
      Second = B2 * in - A2 * out;
      return out;
    }
  };
  Filter _head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
  Filter _bass{1, -2, 1, -1.99004745483398, 0.99007225036621};
};

double LoudestMoment(const std::vector<float>& samples, int channels) {
  constexpr size_t Window = Rate * 2 / 5;
  std::vector<double> energy(samples.size() / size_t(channels) + 1);  // up to here
  std::vector<Ear> ears{size_t(channels)};
  for (size_t i = 0; i + 1 < energy.size(); ++i) {
    energy[i + 1] = energy[i];
    for (size_t c = 0; c < size_t(channels); ++c)
      energy[i + 1] += std::pow(ears[c].Hear(double(samples[i * size_t(channels) + c])), 2);
  }
  double loudest = 1e-9;
  for (size_t end = std::min(Window, energy.size() - 1); end < energy.size(); ++end)
    loudest = std::max(loudest, energy[end] - (end > Window ? energy[end - Window] : 0));
  return 10 * std::log10(loudest / double(Window)) - 0.691;
}
}  // namespace

TEST(Clips, AnswerAtOnceEndSoftlyAndAreAsLoudAsTheirGroup) {
  constexpr float Heard = 0.02f, Step = 0.03f;          // of its peak
  constexpr size_t Late = Rate / 50, End = Rate / 500;  // samples
  Session session;
  Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
  for (const auto& [folder, softest, loudest] : Groups) {
    const std::vector<Handle<AudioClip>> clips = Packaged::FindAll<AudioClip>(folder);
    EXPECT_FALSE(clips.empty()) << folder;
    for (const Handle<AudioClip>& clip : clips) {
      SCOPED_TRACE(clip->Name());
      const std::vector<float> samples = DecodedSound(clip->Open()).Samples;
      const auto size = [](float sample) { return std::abs(sample); };
      const float peak = size(*std::ranges::max_element(samples, {}, size));
      EXPECT_LT(peak, 0.98f) << "it is cut off";
      const double level = LoudestMoment(samples, clip->Channels());
      EXPECT_TRUE(level > softest && level < loudest) << level << " LUFS";
      if (clip->Name().ends_with("_loop") || folder == std::string("music")) continue;  // goes round
      const auto begins = std::ranges::find_if(samples, [&](float sample) { return size(sample) > Heard * peak; });
      EXPECT_LT(size_t(begins - samples.begin()), Late) << "a finger waits for it";
      EXPECT_LT(size(*std::max_element(samples.end() - End, samples.end(),
                                       [&](float a, float b) { return size(a) < size(b); })),
                Step * peak)
          << "it ends with a click";
    }
  }
}
