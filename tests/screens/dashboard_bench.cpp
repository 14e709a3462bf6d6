// What testers' tools cost: nothing while they are closed, and no long frame when the log floods an open console.
#include <algorithm>
#include <chrono>

#include "game/dashboard/dashboard.h"
#include "game/dashboard/dashboard_activator.h"
#include "object/log.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

BENCH("2,000 lines of the log in a frame, with the console open") {
  const PackedGame game({.Settings = {{"staff_package", "studio"}, {"installed_packages", "studio"}}});
  Scenes::FindAll<DashboardActivator>().at(0)->ActivateDashboard();
  Dashboard::Current()->LoadContent("Engine Console");
  PackedGame::Frames(10);
  // The console still receives the lines; only printing is off, so writing out 10,000 of them is
  // not measured. It is switched back on before the result is reported.
  Log::Print = Log::Printing::Nothing;
  double longest = 0;
  for (int frame = 0; frame < 5; ++frame) {
    const auto begin = std::chrono::steady_clock::now();
    // Making the lines is timed along with the frame that shows them, and the longest of five such
    // frames counts, since an average would hide a single stall.
    for (int i = 0; i < 2000; ++i) Log::Message("A mug has been put onto the table beside line " + std::to_string(i));
    PackedGame::Frames(1);
    longest =
        std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  Log::Print = Log::Printing::All;
  bench.Amount(30, "ms at most", longest);
}

// A bare session holds just these activators, so the frame's cost is mostly theirs: 20
// microseconds allow each about 0.2.
BENCH("a hundred closed dashboards in a frame") {
  const Session session;
  for (int i = 0; i < 100; ++i) SceneObject::Create("Closed").AddComponent<DashboardActivator>();
  bench.Microseconds(20, [] { PackedGame::Frames(1); });
}
