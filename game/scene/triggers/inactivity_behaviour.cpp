/*
 * Runs a timer while nobody touches the screen. SetMonitoring hooks Watch into the update
 * callback, Watch starts the timer at the moment of the last lift, and OnTimerCompleted passes the
 * news on and may start the next round. _isTouched carries the last frame's answer from one Watch
 * to the next.
 */
#include "game/scene/triggers/inactivity_behaviour.h"

#include <algorithm>

#include "game/core/time/update_runner.h"
#include "input/input.h"
#include "object/type.h"

namespace {
bool IsAnyFingerDown() {
  const auto isDown = [](const Touch& touch) {
    // A touch that has just ended may still be listed, so its phase decides.
    return touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Canceled;
  };
  return std::ranges::any_of(Input::Touches(), isDown) || Input::Mouse().Held;
}
}  // namespace

void InactivityBehaviour::OnWake() {
  _timer.Completed.Add(this, &InactivityBehaviour::OnTimerCompleted);
  if (_startOnAwake) SetMonitoring(true);
}

void InactivityBehaviour::SetMonitoring(bool isEnabled) {
  // Without this a second call with true would add Watch twice.
  if (_isMonitoring == isEnabled) return;
  _isMonitoring = isEnabled;
  if (!isEnabled) {
    UpdateRunner::UpdateCallback.Remove(this, &InactivityBehaviour::Watch);
    return _timer.Stop();
  }
  UpdateRunner::UpdateCallback.Add(this, &InactivityBehaviour::Watch);  // also while its object is put away
  // With a finger already down the timer waits for Watch to see it lift.
  _isTouched = IsAnyFingerDown();
  if (!_isTouched) StartTimer(_timerDuration);
}

void InactivityBehaviour::Watch() {
  const bool isTouched = IsAnyFingerDown();
  if (isTouched) _timer.Reset();
  if (std::exchange(_isTouched, isTouched) && !isTouched) StartTimer(_timerDuration);
}

void InactivityBehaviour::StartTimer(float seconds) {
  _timer.SetDuration(seconds);
  _timer.Start();
}

void InactivityBehaviour::OnTimerCompleted() {
  TimerCompleted();
  // A listener may have switched the monitoring off during TimerCompleted, so it is asked again
  // here.
  if (_isRepeated && _isMonitoring) StartTimer(_postFireDelay + _timerDuration);
}

TYPE(InactivityBehaviour, "Vantor.Game.Inactivity.InactivityBehaviour") {
  type.Base<Component>();
  type.Field("StartOnAwake", &InactivityBehaviour::_startOnAwake);
  type.Field("TimerDuration", &InactivityBehaviour::_timerDuration).NonNegative();
  type.Field("IsRepeated", &InactivityBehaviour::_isRepeated);
  type.Field("PostFireDelay", &InactivityBehaviour::_postFireDelay).NonNegative();
  type.Event("TimerCompleted", &InactivityBehaviour::TimerCompleted);
  type.Method("SetMonitoring", &InactivityBehaviour::SetMonitoring);
}
