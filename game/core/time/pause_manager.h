#pragma once
// PauseManager: holds the whole game, whatever the time scale: animations, tweens, sounds, timers and routines that
// take part. The device's own pause is another matter (device/app.h).
//
//   PauseManager::Instance().Pause();
//
//   class Blinker : public PausableBehaviour { void OnPaused() override; void OnResumed() override; };
#include <vector>

#include "game/core/services/singleton.h"
#include "loop/routine.h"
#include "scene/component.h"

class IPausable {
 public:
  virtual ~IPausable() = default;
  virtual void OnPause() = 0;
  virtual void OnResume() = 0;
};

class PausableComponent;

class PauseManager : public Singleton<PauseManager> {
 public:
  // Their handlers see the game not yet, and no longer, paused.
  static inline Event<> Paused, Resumed;

  bool IsPaused() const { return _isPaused; }
  void Pause();
  void Resume();

  void RegisterListener(Ref<PausableComponent> pausable) { _listeners.push_back(pausable); }
  void UnregisterListener(const PausableComponent& pausable);
  void ClearAll() { _listeners.clear(); }
  void Clear() override;

 private:
  bool _isPaused = false;
  std::vector<Ref<PausableComponent>> _listeners;
};

// Lets a plain object take part; it must be an IPausable.
class PausableComponent : public Object {
 public:
  explicit PausableComponent(Ref<Object> owner, std::string identifier = {});

  const std::string& GetIdentifier() const { return _identifier; }
  bool IsPaused() const { return _isPaused; }
  void PauseBegin();
  void PauseEnd();
  void Unregister();

 private:
  Ref<IPausable> _owner;
  std::string _identifier;
  bool _isPaused = false;
};

// Hears of the pause while it is switched on.
class PausableBehaviour : public Component {
 protected:
  virtual void OnPaused() = 0;
  virtual void OnResumed() = 0;
  void OnEnabled() override;
  void OnDisabled() override;
};

// In a routine: co_await WaitIfPaused();  goes on at once unless the game is paused; else in the first frame that it is
// not, or at that one's end.
RoutineWait WaitIfPaused(bool waitForEndOfFrame = false);

// A routine that can be stopped from outside, and holds while the game is paused unless it is started as not pausable.
class StoppableRoutine {
 public:
  StoppableRoutine() = default;
  void Stop() {
    if (_isStopped) *_isStopped = true;
  }
  explicit operator bool() const { return bool(_running); }   // while it runs
  const RunningRoutine& Running() const { return _running; }  // to wait for its end

 private:
  friend StoppableRoutine StartStoppableRoutine(Component& runner, Routine routine, bool isPausable);
  std::shared_ptr<bool> _isStopped;
  RunningRoutine _running;
};
StoppableRoutine StartStoppableRoutine(Component& runner, Routine routine, bool isPausable = true);
