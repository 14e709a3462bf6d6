#pragma once
// InactivityBehaviour: notices that nobody has touched the screen for a while.
//
//   "InactivityBehaviour": { "TimerDuration": 30, "IsRepeated": true, "PostFireDelay": 10 }     // after 30 s, 70 s...
//   "wire": [{ "on": "InactivityBehaviour.TimerCompleted", "call": "Hint/AudioSource.Play" }]
//
// The time begins when the last finger lifts.
#include "game/core/time/timer.h"
#include "scene/component.h"

class InactivityBehaviour : public Component {
  DESCRIBED;

 public:
  Event<> TimerCompleted;
  void SetMonitoring(bool isEnabled);

 protected:
  void OnWake() override;

 private:
  void Watch();
  void StartTimer(float seconds);
  void OnTimerCompleted();

  bool _startOnAwake = true, _isRepeated = false;
  float _timerDuration = 0, _postFireDelay = 0;
  bool _isMonitoring = false, _isTouched = false;
  AutoTimer _timer{this};
};
