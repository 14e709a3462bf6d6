/*
 * Counts durations down and raises an event at each change. All ticks end in UpdateTime: an
 * AutoTimer gets them from a shared frame event, a Vantor::Timing::Timer from its owner's call.
 * The shared event is hooked into the frame loop when it is first asked for during a session.
 */
#include "game/core/time/timer.h"

#include <algorithm>

#include "game/core/time/frame_loop_hooks.h"
#include "game/core/time/pause_manager.h"
#include "loop/session.h"
#include "loop/time.h"

float BaseTimer::CompletionRatio() const {
  // A duration of 0 counts as complete, which also avoids the division. With 1 of 4 seconds left
  // the ratio is 0.75; the clamp matters when the duration is changed during a run.
  return _duration == 0 || _isCompleted ? 1 : std::clamp(1 - _timeRemaining / _duration, 0.0f, 1.0f);
}

// A handler may end the timer: nothing is touched after a raise without asking.
void BaseTimer::Pause() {
  _isPaused = true;
  Paused(this);
}

void BaseTimer::Reset() {
  _isCompleted = _isPaused = _isStarted = false;
  _timeRemaining = _duration;
}

void BaseTimer::Resume() {
  // The reference turns empty if a Resumed handler destroys the timer, and Start is then left out.
  const Ref<BaseTimer> self = this;
  _isPaused = false;
  Resumed(this);
  if (self && !_isStarted) Start();
}

void BaseTimer::Start() {
  _isCompleted = _isPaused = false;
  _isStarted = true;
  _timeRemaining = _duration;
  Started(this);
}

void BaseTimer::Stop() {
  _isStarted = _isCompleted = false;
  Stopped(this);
}

void BaseTimer::Dispose() {
  if (_isDisposed) return;
  for (auto* event : {&Completed, &Paused, &Resumed, &Started, &Stopped, &Updated}) event->Clear();
  PauseManager::Paused.Remove(this, &BaseTimer::Pause);
  PauseManager::Resumed.Remove(this, &BaseTimer::Resume);
  _isDisposed = true;
}

void BaseTimer::SetHandlingPauseManager(bool handles) {
  // Setting the same value twice must not subscribe the timer twice.
  if (_isHandlingPauseManager == handles) return;
  if (handles) {
    PauseManager::Paused.Add(this, &BaseTimer::Pause);
    PauseManager::Resumed.Add(this, &BaseTimer::Resume);
  } else {
    PauseManager::Paused.Remove(this, &BaseTimer::Pause);
    PauseManager::Resumed.Remove(this, &BaseTimer::Resume);
  }
  _isHandlingPauseManager = handles;
}

void BaseTimer::UpdateTime(float deltaTime) {
  if (!_isStarted || _isPaused) return;
  _timeRemaining -= deltaTime;
  if (_timeRemaining > 0) return Updated(this);
  // The flags change before the event is raised, so a handler of Completed may start the timer
  // again without having that undone.
  _isStarted = false;
  _isCompleted = true;
  Completed(this);
}

AutoTimer::AutoTimer(Ref<const Object> owner, float startTime) : BaseTimer(startTime), _owner(owner) {
  TimingFrameLoop::Updated().Add(this, &AutoTimer::Tick);
}

void AutoTimer::Dispose() {
  // Asked before the base runs, since the base sets this flag and the tick would then stay
  // subscribed.
  if (IsDisposed()) return;
  BaseTimer::Dispose();
  TimingFrameLoop::Updated().Remove(this, &AutoTimer::Tick);
}

void AutoTimer::Tick() {
  if (!_owner) return Dispose();
  UpdateTime(Time::Delta());
}

void Vantor::Timing::Timer::ManagedUpdate() { UpdateTime(_useUnscaledTime ? Time::RawDelta() : Time::Delta()); }

namespace TimingFrameLoop {
namespace {
FrameEvent s_updated;
bool s_isInstalled = false;
const SessionReset s_timerReset([] {
  s_updated.Clear();
  s_isInstalled = false;
});
}  // namespace

FrameEvent& Updated() {
  // Outside a session handlers are only collected; a later call during one installs the hook.
  // Index 0 puts it ahead of the entries already in the phase.
  if (!s_isInstalled && Session::IsRunning()) {
    FrameLoopHooks::InsertSubsystem<Phases::Update>(typeid(AutoTimer), 0, [] { s_updated(); });
    s_isInstalled = true;
  }
  return s_updated;
}
}  // namespace TimingFrameLoop
