#include <malloc.h>

#include <filesystem>
#include <thread>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/card_fixture.h"
#include "audio/sound_mix.h"
#include "data/files.h"
#include "tools/bench/bench.h"

namespace {
Handle<AudioClip> LoadClip(const std::filesystem::path& path) {
  return AudioClip::Make(path.stem(), *Files::Read(path));
}

// A block of 10.7 ms with 64 sounds, half of them at another speed.
BENCH("64 sounds, one block") {
  const Handle<AudioClip> clip = AudioFixture::MakeClip("clip", 48000);
  SoundMix mix;
  MixOrders& orders = mix.Next();
  for (int i = 0; i < 64; ++i) {
    const Pace pace = {0, 0, i % 2 ? 1 : 1.1, true};
    orders.Voices.push_back({std::make_shared<VoiceFeed>(clip->Open()), -1, pace, pace});
  }
  mix.HandOver();
  std::vector<float> block(2 * BlockFrames);
  bench.Microseconds(400, [&] { mix.Mix(std::span<float, 2 * BlockFrames>(block)); });
}

// What the main thread does in a frame for a room with 100 sources, 20 of them playing.
BENCH("frame of 100 sources, 20 playing") {
  AudioFixture audio;
  const Handle<AudioClip> clip = audio.MakeClip("clip", 48000);
  SceneObject::Create("Head").AddComponent<AudioListener>();
  for (int i = 0; i < 100; ++i) {
    AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
    source.SetClip(clip);
    source.Loop = true;
    source.Settings.SpatialBlend = 1;
    if (i % 5 == 0) source.Play();
  }
  const auto frame = [] {
    Audio::BeginFrame(1 / 60.0f);
    Audio::EndFrame();
  };
  bench.Microseconds(50, frame);
  for (int i = 0; i < 3; ++i) frame();
  const int64_t before = AllocationCount();
  for (int i = 0; i < 100; ++i) frame();
  bench.Amount(0, "allocations", double(AllocationCount() - before));
}

// On the card's own clock: from the end of the frame that asked for it to a sound's first sample.
BENCH("from Play to the card") {
  const CardFixture card;
  AudioFixture audio({.Stepped = false});
  AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
  source.SetClip(audio.MakeClip("clip", 10 * SoundRate));
  std::vector<double> waits;
  for (int i = 0; i < (bench.IsOnce() ? 1 : 15); ++i) {
    Audio::BeginFrame(0);
    source.Play();
    Audio::EndFrame();
    Audio::BeginFrame(0);
    const double frameEnd = Audio::Now();
    while (Audio::HasDevice() && source.Sample() == 0) {
      std::this_thread::sleep_for(std::chrono::milliseconds(3));
      Audio::BeginFrame(0);
    }
    waits.push_back(Audio::HasDevice() ? (Audio::Now() - source.Time() - frameEnd) * SoundRate : SoundRate);
  }
  bench.Amount(BlockFrames, "samples", std::round(*std::max_element(waits.begin(), waits.end())));
}

// Opened as the loader does, and decoded as after its first start.
BENCH("loading a line of 3 s") {
  const Bytes file = AudioFixture::Encode(3 * SoundRate);
  bench.Microseconds(2000, [&] { KeepResult(DecodedSound(ClipSound::Of(file)).Samples); });
}

// Music runs, and every sound and every line of the house was played, ten a second.
BENCH("memory of a furnished room with music") {
  AudioFixture audio;
  const auto taken = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
  const double before = taken();
  source.SetClip(LoadClip("assets/music/kitchen/kitchen.ogg"));
  source.Loop = true;
  source.Play();
  std::vector<Handle<AudioClip>> clips;
  for (const char* folder : {"assets/sounds", "assets/voices"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (file.path().extension() != ".ogg" || (bench.IsOnce() && clips.size() > 3)) continue;
      source.PlayOneShot(clips.emplace_back(LoadClip(file.path())));
      FrameLoop::RunFrame(0.1f);
    }
  Audio::StartCapture();
  FrameLoop::RunFrame(0.1f);
  Audio::StopCapture();
  bench.Amount(30, "MB", (taken() - before) / 1e6);
}
}  // namespace
