#pragma once
// The older countdown: ticked by its owner, reports through three plain callbacks, and knows by how much it was late.
//
//   Vantor::Utilities::Timer _retry{5};
//   _retry.OnDone = [this] { Ask(); };
//   _retry.Start();                              // and _retry.Update() each frame
#include <functional>

#include "object/object.h"

namespace Vantor::Utilities {
class Timer : public Object {
 public:
  explicit Timer(float time = 0, bool useUnscaledTime = false)
      : UseUnscaledTime(useUnscaledTime), _timeLeft(time), _startTime(time) {}

  // A callback may start the timer again, replace a callback or destroy the timer.
  std::function<void()> OnDone, OnUpdate;
  std::function<void(Timer&)> OnTimerDone;
  bool UseUnscaledTime;

  void Start();
  void Start(float time) {
    _startTime = time;
    Start();
  }
  void Restart() { Start(); }
  void Stop();
  void Pause() { _isPaused = true; }
  void Resume();
  void Reset();
  void Update();  // a tick of this frame's length

  bool IsStarted() const { return _isStarted; }
  bool IsPaused() const { return _isPaused; }
  bool IsDone() const { return _isDone; }
  float TimeLeft() const { return _timeLeft; }
  float TimeSpent() const { return _startTime - _timeLeft; }
  float StartTime() const { return _startTime; }
  void SetStartTime(float time) { _startTime = time; }
  float Ratio() const;                                  // 0 to 1
  float DoneTimeOver() const { return _doneTimeOver; }  // by how much the last tick was too long
  virtual float DeltaTime() const;

  bool IsHandlingPauseManager = false;  // holds while the whole game is paused

 private:
  float _timeLeft, _doneTimeOver = 0, _startTime;
  bool _isPaused = false, _isStarted = false, _isDone = false;
};
}  // namespace Vantor::Utilities
