/*
 * Counts down only when its owner calls Update, and asks the pause manager at each tick instead of
 * subscribing to it.
 */
#include "game/core/time/utilities_timer.h"

#include <algorithm>

#include "game/core/time/pause_manager.h"
#include "loop/time.h"

namespace Vantor::Utilities {
void Timer::Start() {
  Reset();
  _isStarted = true;
}

void Timer::Stop() {
  _isStarted = _isDone = false;
  _timeLeft = _startTime;
}

void Timer::Resume() {
  _isPaused = false;
  if (!_isStarted) Start();
}

void Timer::Reset() {
  _isDone = _isPaused = _isStarted = false;
  _timeLeft = _startTime;
  _doneTimeOver = 0;
}

float Timer::Ratio() const { return _startTime == 0 ? 1 : std::clamp(1 - _timeLeft / _startTime, 0.0f, 1.0f); }
float Timer::DeltaTime() const { return UseUnscaledTime ? Time::RawDelta() : Time::Delta(); }

void Timer::Update() {
  if (!_isStarted || _isPaused || (IsHandlingPauseManager && PauseManager::Instance().IsPaused())) return;
  _timeLeft -= DeltaTime();
  if (_timeLeft > 0) {
    // A copy is called, so the callback may replace itself while it runs.
    if (const auto update = OnUpdate) update();
    return;
  }
  // With 0.1 seconds left and a tick of 0.25, the timer is 0.15 late; the time left is then set to
  // 0.
  _doneTimeOver = -_timeLeft;
  _timeLeft = 0;
  _isStarted = false;
  _isDone = true;
  const Ref<Timer> self = this;
  if (const auto done = OnDone) done();
  // OnDone may have destroyed the timer.
  if (!self) return;
  if (const auto timerDone = OnTimerDone) timerDone(*this);
}
}  // namespace Vantor::Utilities
