// What it costs that everything is counted, while a finger drags a thing over forty others: each of them is a preview
// that begins and ends.
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/solvers/solver.h"
#include "game/ui/flow/curtain_fixture.h"
#include "game/ui/flow/view.h"
#include "tools/bench/bench.h"

BENCH("a drag over forty things is counted") {
  GameRun game;
  Curtain curtain;
  SceneObject& floor = PutObject("Floor", R"({ "components": { "View": {}, "DollhouseRoomTelemetry": {},
      "CombinationsTelemetry": {}, "CharacterPlacedTelemetry": {}, "CloseTrayTelemetry:dolls": {},
      "CloseTrayTelemetry:things": {} } })");
  floor.GetComponent<View>()->OpenView({});
  curtain.HideScreen();  // from now on it counts
  SceneObject& mug = PutObject("Mug", "{}");
  const auto drag = [&] {
    for (int i = 0; i < 40; ++i)
      for (const SolverEventType type : {SolverEventType::StartPreview, SolverEventType::EndPreview})
        GameEventDispatcher::DispatchEvent(SolverGameEvent{.EventType = type, .DraggedObject = mug});
  };
  drag();
  const int64_t before = AllocationCount();
  drag();
  bench.Amount(0, "allocations", double(AllocationCount() - before));
  bench.Microseconds(20, drag);
}
