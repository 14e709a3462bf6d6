#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/sound_mix.h"
#include "tools/bench/bench.h"

namespace {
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
  bench.Microseconds(50, [] {
    Audio::BeginFrame(1 / 60.0f);
    Audio::EndFrame();
  });
}
}  // namespace
