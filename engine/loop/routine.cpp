#include "loop/routine.h"

#include <algorithm>

#include "loop/frame_loop.h"
#include "loop/loop_parts.h"
#include "loop/routine_run.h"
#include "loop/time.h"
#include "object/guard.h"

namespace {
std::vector<std::shared_ptr<RoutineRun>> s_runs;  // in order of starting
int s_endedFrame = 0;                             // the frame whose end-of-frame routines have had their turn

struct RoutineEntry {};
const EngineEntry s_frame(typeid(Phases::Routines), EngineOrder::FrameRoutines, typeid(RoutineEntry),
                          &RoutineScheduler::RunFrame);
const EngineEntry s_routineEnd(typeid(Phases::EndOfFrame), EngineOrder::EndRoutines, typeid(RoutineEntry),
                               &RoutineScheduler::RunEndOfFrame);

GateAnswer Ask(const RoutineGate& gate) {
  GateAnswer answer = GateAnswer::End;
  if (!gate) return GateAnswer::Go;
  Guarded({}, [&] { answer = gate(); });
  return answer;
}
}  // namespace

Routine::~Routine() {
  if (_handle) _handle.destroy();
}

void RoutinePromise::unhandled_exception() { Log::Exception(std::current_exception(), Self); }

bool Routine::await_suspend(std::coroutine_handle<RoutinePromise> waiter) {
  auto parent = waiter.promise().Run->shared_from_this();
  parent->Wait = RoutineWait(RoutineWait::Kind::Notice);
  auto child = RoutineScheduler::Start(std::move(*this), parent->OwnerId, parent->Gate);
  if (!child) return false;
  child->Waiters.push_back(parent);
  parent->Child = child;
  return true;
}

RunningRoutine::operator bool() const {
  auto run = _run.lock();
  return run && run->Handle && !run->IsStopped;
}

void RunningRoutine::Stop() const {
  if (auto run = _run.lock()) RoutineScheduler::End(run);
}

void RunningRoutine::await_suspend(std::coroutine_handle<RoutinePromise> waiter) const {
  _run.lock()->Waiters.push_back(RoutineScheduler::WaitForNotice(waiter));
}

void RoutineWait::await_suspend(std::coroutine_handle<RoutinePromise> waiter) {
  RoutineWait& wait = waiter.promise().Run->Wait;
  wait = std::move(*this);
  RoutineScheduler::Begin(wait);
}

// None when it has ended already, or may not run.
std::shared_ptr<RoutineRun> RoutineScheduler::Start(Routine routine, int32_t ownerId, RoutineGate gate) {
  RoutinePromise& promise = routine._handle.promise();
  if (!promise.MayRun || !promise.Self) return nullptr;
  auto run = std::make_shared<RoutineRun>();
  run->Handle = std::exchange(routine._handle, nullptr);
  run->OwnerId = ownerId;
  run->SelfId = promise.Self->InstanceId();
  run->Gate = std::move(gate);
  run->Wait = RoutineWait(RoutineWait::Kind::NextFrame);  // if the gate says hold
  promise.Run = run.get();
  s_runs.push_back(run);
  Step(run);
  return run->Handle ? run : nullptr;
}

RunningRoutine RoutineScheduler::Outside(const std::shared_ptr<RoutineRun>& run) {
  RunningRoutine seen;
  seen._run = run;
  return seen;
}

void RoutineScheduler::Step(const std::shared_ptr<RoutineRun>& run) {
  if (run->IsRunning || run->IsStopped || !run->Handle) return;
  GateAnswer answer = Ask(run->Gate);
  if (answer == GateAnswer::End) return End(run);
  if (answer == GateAnswer::Hold) {
    if (run->Wait._kind == RoutineWait::Kind::Notice) run->Wait = RoutineWait(RoutineWait::Kind::NextFrame);
    return Begin(run->Wait);
  }
  run->IsRunning = true;
  run->Handle.resume();
  run->IsRunning = false;
  if (run->IsStopped || run->Handle.done()) End(run);
}

void RoutineScheduler::End(const std::shared_ptr<RoutineRun>& run) {
  auto kept = run;  // the caller's may lie in what is freed now
  kept->IsStopped = true;
  if (kept->IsRunning || !kept->Handle) return;  // running: it ends at its next wait
  if (kept->Child) {
    // The child goes first: its arguments may lie in this one's frame. A running child ends at its next wait and
    // then comes back here.
    End(kept->Child);
    if (kept->Child) return;
  }
  if (!kept->Handle) return;  // the child's notice has done the rest
  std::exchange(kept->Handle, nullptr).destroy();
  std::erase(s_runs, kept);
  for (const auto& waiter : std::exchange(kept->Waiters, {})) Notify(waiter);
}

std::weak_ptr<RoutineRun> RoutineScheduler::WaitForNotice(std::coroutine_handle<RoutinePromise> waiter) {
  RoutineRun& run = *waiter.promise().Run;
  run.Wait = RoutineWait(RoutineWait::Kind::Notice);
  return run.weak_from_this();
}

void RoutineScheduler::Notify(const std::weak_ptr<RoutineRun>& waiter) {
  auto run = waiter.lock();
  if (!run) return;
  run->Child = nullptr;
  if (run->IsStopped) return End(run);
  if (run->Wait._kind == RoutineWait::Kind::Notice) Step(run);
}

void RoutineScheduler::GoOnNextFrame(const std::weak_ptr<RoutineRun>& waiter) {
  auto run = waiter.lock();
  if (!run) return;
  run->Wait = RoutineWait(RoutineWait::Kind::NextFrame);
  Begin(run->Wait);
}

void RoutineScheduler::Begin(RoutineWait& wait) {
  wait._frame = Time::Frame();
  switch (wait._kind) {
    case RoutineWait::Kind::Seconds: wait._end = Time::ExactNow() + wait._seconds; break;
    case RoutineWait::Kind::RealSeconds: wait._end = Time::RealTime() + wait._seconds; break;
    case RoutineWait::Kind::EndOfFrame: wait._frame += s_endedFrame == Time::Frame(); break;
    default: break;
  }
}

bool RoutineScheduler::Holds(const RoutineWait& wait) {
  bool isTrue = true;  // a test that fails for good must not hold its routine for ever
  if (wait._test) Guarded({}, [&] { isTrue = wait._test(); });
  return isTrue;
}

bool RoutineScheduler::IsDue(const RoutineWait& wait) {
  constexpr double Rounding = 1e-5;
  if (wait._kind == RoutineWait::Kind::Notice || wait._kind == RoutineWait::Kind::EndOfFrame) return false;
  if (Time::Frame() <= wait._frame) return false;
  switch (wait._kind) {
    case RoutineWait::Kind::Seconds: return Time::ExactNow() >= wait._end - Rounding;
    case RoutineWait::Kind::RealSeconds: return Time::RealTime() >= wait._end - Rounding;
    case RoutineWait::Kind::Until: return Holds(wait);
    default: return true;
  }
}

void RoutineScheduler::RunFrame() {
  auto runs = s_runs;
  for (const auto& run : runs)
    if (run->Handle && !run->IsStopped && !run->IsRunning && IsDue(run->Wait)) Step(run);
}

void RoutineScheduler::RunEndOfFrame() {
  s_endedFrame = Time::Frame();
  auto runs = s_runs;
  for (const auto& run : runs)
    if (run->Handle && run->Wait._kind == RoutineWait::Kind::EndOfFrame && run->Wait._frame <= s_endedFrame &&
        Holds(run->Wait))
      Step(run);
}

namespace Routines {
RunningRoutine Start(Routine routine, Ref<const Object> owner, RoutineGate gate) {
  return RoutineScheduler::Outside(RoutineScheduler::Start(std::move(routine), owner.InstanceId(), std::move(gate)));
}

void StopAll(const Object& owner) {
  if (s_runs.empty()) return;
  auto runs = s_runs;
  for (const auto& run : runs)
    if (run->OwnerId == owner.InstanceId() || run->SelfId == owner.InstanceId()) RoutineScheduler::End(run);
}
}  // namespace Routines

namespace LoopParts {
void ForgetRoutines() {
  auto runs = std::move(s_runs);
  s_runs.clear();
  for (auto run = runs.rbegin(); run != runs.rend(); ++run) {  // children stand behind their parents
    (*run)->Waiters.clear();
    (*run)->IsStopped = true;
    if ((*run)->Handle) std::exchange((*run)->Handle, nullptr).destroy();
  }
  s_endedFrame = 0;
}
}  // namespace LoopParts
