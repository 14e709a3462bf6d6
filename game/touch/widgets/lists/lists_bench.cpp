// What a ribbon of buttons costs while it glides.
#include <chrono>

#include "game/touch/widgets/lists/lists_fixture.h"
#include "tools/bench/bench.h"

// Times the same game loop without a list, with one at rest and with one that glides. Taking the
// empty run away leaves the share of the list itself.
BENCH("gliding ribbon") {
  ListFixture ribbon;
  Screen::IsDrawn = false;
  const auto millisecondsOf = [&](int frames) {
    const auto start = std::chrono::steady_clock::now();
    GameRun::Frames(frames);
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / frames;
  };
  const double without = millisecondsOf(2000);
  ribbon.Make(25, true);
  const int64_t beforeRest = AllocationCount();
  const double atRest = millisecondsOf(2000);
  const int64_t ofRest = AllocationCount() - beforeRest;
  ribbon.List->CurrentScrollBehaviour()->ScrollLoop(1000, true);
  // Lets the containers take entries before counting, so that the first growth of their button
  // vectors is not charged to the glide.
  millisecondsOf(300);  // once around
  const int64_t before = AllocationCount();
  bench.Amount(0.05, "ms a frame at rest", atRest - without);
  bench.Amount(0.1, "ms a frame while it glides", millisecondsOf(2000) - without);
  // Both counts cover 2000 frames, so what the game allocates at rest can simply be subtracted.
  bench.Amount(0.01, "allocations a frame", double(AllocationCount() - before - ofRest) / 2000);
}
