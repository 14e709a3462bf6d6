/*
 * Measures one frame's work of the service with 40 sounds begun, then counts how many sources are
 * added over five further rounds of playing.
 */
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "authored/node_text.h"
#include "game/audio_video/service/mixer_audio_service.h"
#include "tools/bench/bench.h"

namespace {
struct ServiceStep : AudioService {  // its part of a frame alone
  // OnUpdate is protected; naming it through the derived struct gives a pointer that may be called
  // on any AudioService.
  static void Run(AudioService& service) {
    (service.*&ServiceStep::OnUpdate)();
    (service.*&ServiceStep::OnLateUpdate)();
  }
};

// Loops and short sounds, half of them at their things, while the music fades.
BENCH("service with 40 sources") {
  AudioFixture audio;
  Mistakes none;
  AudioService& service = AudioService::Create({AudioMixer::Make(
      "main", *ParseAuthored(R"({ "groups": { "Master": { "StageSFX": {}, "BackgroundMusic": {} } } })", "", none))});
  const Handle<AudioClip> clip = audio.MakeClip("clip", 9600);
  auto& thing = SceneObject::Create("Thing").AddComponent<AudioSource>();
  thing.Settings.SpatialBlend = 1;
  const auto playAll = [&] {
    for (int i = 0; i < 40; ++i) service.PlayAudio(clip, "StageSFX", i % 2 ? Ref<AudioSource>(thing) : nullptr, 0);
  };
  playAll();
  bench.Microseconds(100, [&] { ServiceStep::Run(service); });

  // 3D sources sit below their thing while they sound and below the service afterwards, so both
  // are counted.
  const auto count = [&] {
    return service.GetAllBelow<AudioSource>().size() + thing.GetAllBelow<AudioSource>().size();
  };
  const size_t known = count();
  // Twenty frames last 0.33 s, longer than the clip's 0.2 s, so the sources are free again by the
  // next playAll.
  for (int round = 0; round < 5; ++round) {
    for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(1 / 60.0f);
    playAll();
  }
  bench.Amount(0, "new sources", double(count()) - double(known));
}
}  // namespace
