/*
 * Measures what waiting objects cost per frame. The timers are never started, yet each is still
 * called in the frame loop; the machines are stepped in a state without handlers. The vector keeps
 * all of them alive while frames are measured.
 */
#include "game/core/game_run_fixture.h"
#include "game/core/time/state_machine.h"
#include "game/core/time/timer.h"
#include "tools/bench/bench.h"

BENCH("a frame with 1,000 idle timers and 300 resting machines") {
  const GameRun game;
  const Object owner;
  std::vector<std::unique_ptr<Object>> all;
  for (int i = 0; i < 1000; ++i) all.push_back(std::make_unique<AutoTimer>(owner, 5));
  for (int i = 0; i < 300; ++i) {
    auto machine = std::make_unique<StateMachine>(owner);
    machine->Add(std::make_shared<State>("Resting on its shelf"));
    machine->SetState("Resting on its shelf");
    machine->SetAutoUpdateEnabled(true);
    all.push_back(std::move(machine));
  }
  bench.Microseconds(50, [] { GameRun::Frames(1); });
}
