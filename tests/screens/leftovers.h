#pragma once
// For benchmarks: what rounds of the same thing leave behind in the whole game.
#include <malloc.h>

#include "device/recording_host.h"
#include "scene/component.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

inline double UsedMemory() {
  RecordingHost& host = RecordingHost::Current();
  host.Calls = decltype(host.Calls)();  // what only the device of tests remembers
  host.Events = decltype(host.Events)();
  const struct mallinfo2 heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd);
}

inline double ThingsInScenes() {
  return double(Scenes::All().size() + Scenes::FindAll<Component>(Inactive::Include).size());
}

// After a few rounds everything that is made once has been made, but for so many things.
template <class Round>
void MeasureLeftovers(Bench& bench, int rounds, Round round, int late = 0) {
  for (int i = 0; i < 3; ++i) round();
  PackedGame::Frames(30);
  const double memory = UsedMemory(), things = ThingsInScenes();
  for (int i = 0; i < (bench.IsOnce() ? 1 : rounds); ++i) round();
  PackedGame::Frames(30);
  bench.Amount(late, "things", ThingsInScenes() - things);
  bench.Amount(2, "% more", (UsedMemory() / memory - 1) * 100);
}
