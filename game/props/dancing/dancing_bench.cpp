// What it costs to keep eight dolls in step.
#include <chrono>

#include "game/props/dancing/dance_fixture.h"
#include "tools/bench/bench.h"

BENCH("eight dancers in step") {
  DanceFixture dance;
  dance.Floor->SetActive(true);
  dance.Tap();
  for (int i = 0; i < 8; ++i) dance.Place("Place").AddAttachment(*dance.MakeDoll().GetComponent<Attachment>());
  DanceFixture::Run(1);
  const auto leader = dance.Floor->GetComponents<IGenericDataReceiver>().at(0).As<Component>();
  struct Cost {
    double Milliseconds = 1e9;
    int64_t Allocations = 0;
  } led, alone;
  constexpr int Frames = 100;
  for (int round = 0; round < 40; ++round)
    for (Cost* cost : {&led, &alone}) {
      leader->SetEnabled(cost == &led);
      DanceFixture::Run(0.1);
      const int64_t allocations = AllocationCount();
      const auto start = std::chrono::steady_clock::now();
      DanceFixture::Frames(Frames);
      const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
      cost->Milliseconds = std::min(cost->Milliseconds, took.count() / Frames);
      cost->Allocations += AllocationCount() - allocations;
    }
  bench.Amount(0.02, "ms a frame", led.Milliseconds - alone.Milliseconds);
  bench.Amount(0, "allocations", double(led.Allocations - alone.Allocations));
}
