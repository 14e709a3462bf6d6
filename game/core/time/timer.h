#pragma once
// Countdowns in game time.
//
//   AutoTimer _hint{this, 5};                     // ticked by itself as long as its owner lives
//   _hint.Completed.Add(this, &Shelf::ShowHint);
//   _hint.Start();
//
// Vantor::Timing::Timer is ticked by its owner. Both run again only after Start or Resume, from the full duration.
#include "game/core/services/disposable.h"
#include "game/core/time/frame_event.h"

class ITimer : public Object, public IDisposable {
 public:
  Event<Ref<ITimer>> Completed, Paused, Resumed, Started, Stopped, Updated;

  virtual float CompletionRatio() const = 0;  // 0 to 1
  virtual float Duration() const = 0;
  virtual void SetDuration(float seconds) = 0;  // counts from the next start
  virtual bool IsCompleted() const = 0;
  virtual bool IsPaused() const = 0;
  virtual bool IsStarted() const = 0;
  virtual float TimeElapsed() const = 0;
  virtual float TimeRemaining() const = 0;  // below 0 by as much as the last tick was too long
  virtual void Pause() = 0;
  virtual void Reset() = 0;   // to the full duration, stopped; raises nothing
  virtual void Resume() = 0;  // starts it when it was not
  virtual void Start() = 0;
  virtual void Stop() = 0;
};

class BaseTimer : public ITimer {
 public:
  float CompletionRatio() const override;
  float Duration() const override { return _duration; }
  void SetDuration(float seconds) override { _duration = seconds; }
  bool IsCompleted() const override { return _isCompleted; }
  bool IsPaused() const override { return _isPaused; }
  bool IsStarted() const override { return _isStarted; }
  float TimeElapsed() const override { return _duration - _timeRemaining; }
  float TimeRemaining() const override { return _timeRemaining; }
  void Pause() override;
  void Reset() override;
  void Resume() override;
  void Start() override;
  void Stop() override;
  void Dispose() override;  // nobody hears of it any more

  // Whether it holds while the whole game is paused.
  bool IsHandlingPauseManager() const { return _isHandlingPauseManager; }
  void SetHandlingPauseManager(bool handles);

 protected:
  explicit BaseTimer(float startTime) : _duration(startTime), _timeRemaining(startTime) {}
  bool IsDisposed() const { return _isDisposed; }
  void UpdateTime(float deltaTime);  // a tick

 private:
  float _duration, _timeRemaining;
  bool _isCompleted = false, _isPaused = false, _isStarted = false, _isDisposed = false;
  bool _isHandlingPauseManager = false;
};

class AutoTimer : public BaseTimer {
 public:
  AutoTimer(Ref<const Object> owner, float startTime = 0);
  AutoTimer(const AutoTimer&) = delete;  // the loop would not know of the copy
  void Dispose() override;

 private:
  void Tick();
  Ref<const Object> _owner;
};

namespace Vantor::Timing {
class Timer : public BaseTimer {
 public:
  explicit Timer(float startTime = 0, bool useUnscaledTime = false)
      : BaseTimer(startTime), _useUnscaledTime(useUnscaledTime) {}
  void ManagedUpdate();  // one tick of this frame's length
  void ManagedUpdate(float deltaTime) { UpdateTime(deltaTime); }

 private:
  bool _useUnscaledTime;
};
}  // namespace Vantor::Timing

// Ticks every AutoTimer in the order of making, before all components.
namespace TimingFrameLoop {
FrameEvent& Updated();
}
