#pragma once
// The running side of loop/routine.h, for the parts of the engine that routines wait for.
#include "loop/routine.h"

struct RoutineRun : std::enable_shared_from_this<RoutineRun> {
  std::coroutine_handle<RoutinePromise> Handle;
  int32_t OwnerId = 0, SelfId = 0;  // whose end is its end: who started it, and whose member function it is
  RoutineGate Gate;
  RoutineWait Wait{RoutineWait::Kind::Notice};
  std::shared_ptr<RoutineRun> Child;               // the routine that it awaits as a part of itself
  std::vector<std::weak_ptr<RoutineRun>> Waiters;  // told when it ends
  bool IsRunning = false, IsStopped = false;
};

struct RoutineScheduler {
  static std::shared_ptr<RoutineRun> Start(Routine routine, int32_t ownerId, RoutineGate gate);
  static RunningRoutine Outside(const std::shared_ptr<RoutineRun>& run);
  static void Step(const std::shared_ptr<RoutineRun>& run);
  static void End(const std::shared_ptr<RoutineRun>& run);

  // A routine that waits for something outside: registers it, and lets it go on.
  static std::weak_ptr<RoutineRun> WaitForNotice(std::coroutine_handle<RoutinePromise> waiter);
  static void Notify(const std::weak_ptr<RoutineRun>& waiter);
  static void GoOnNextFrame(const std::weak_ptr<RoutineRun>& waiter);

  static void Begin(RoutineWait& wait);
  static bool Holds(const RoutineWait& wait);
  static bool IsDue(const RoutineWait& wait);
  static void RunFrame();
  static void RunEndOfFrame();
};
