// TutorialHintHandle: plays a hint after a while, and again and again. InactivityHintHandle lets that begin anew after
// each touch, so that only those see it who do nothing.
//
//   "TutorialHintHandle": { "TutorialHint": "Hand", "DelayWaitTime": 3, "RepeatWaitTime": 10 },
//   "InactivityHintHandle": { "TutorialHintHandle": ".", "RestartInactivityTimerOnHintInterrupted": true }
#include "game/core/time/timer.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/touch/touch_manager.h"
#include "object/type.h"
#include "scene/component.h"

// Goes from Inactive to Waiting to Active. Active also covers the pauses between two plays and
// ends only with Deactivate, not when the hint completes.
class TutorialHintHandle : public Component, public ITutorialHintHandle {
  DESCRIBED;

 public:
  enum class HandleStatus { Inactive, Waiting, Active };

  HandleStatus Status() const { return _status; }
  const std::string& HintID() const override {
    // HintID returns a reference, so the empty answer needs a string that outlives the call.
    static const std::string None;
    return _tutorialHint ? _tutorialHint->ID() : None;
  }
  Ref<SceneObject> HintTransform() const override { return _tutorialHint ? _tutorialHint->HintTransform() : nullptr; }

  // With a delay of 3 and a repeat of 10 the hint plays at 3, 13 and 23 seconds. Without a delay,
  // or when it is skipped, it plays within this very call and is never Waiting.
  void Activate(bool skipDelay) override {
    if (_delayWaitTime <= 0 || skipDelay) return PlayHint();
    _status = HandleStatus::Waiting;
    Wait(_delayWaitTime);
  }
  void Deactivate(bool stopImmediate) override {
    // Set before the hint is stopped, so whoever hears of that finds the handle inactive already.
    _status = HandleStatus::Inactive;
    if (_tutorialHint) _tutorialHint->Stop(stopImmediate);
    _waitTimer.Stop();
  }

 protected:
  void OnDestroyed() override {
    // Comes before Dispose, since it still stops the timer.
    Deactivate(true);
    _waitTimer.Dispose();
  }

 private:
  void Wait(float seconds) {
    // Each wait comes through here, so the handler is taken off first. Otherwise the second wait
    // would call PlayHint twice, the third three times.
    _waitTimer.Completed.Remove(this, &TutorialHintHandle::PlayHint);
    _waitTimer.Completed.Add(this, &TutorialHintHandle::PlayHint);
    _waitTimer.SetDuration(seconds);
    _waitTimer.Start();
  }
  void PlayHint() {
    _status = HandleStatus::Active;
    // Begun before HintStarting is raised, so a listener that calls Deactivate there stops the
    // repeat as well. At zero or below the hint plays once.
    if (_repeatWaitTime > 0) Wait(_repeatWaitTime);
    HintStarting(this);
    if (_status != HandleStatus::Active || !_tutorialHint) return;  // somebody has ended it
    // Taken off first for the same reason as in Wait: a repeated hint would report each end
    // several times.
    _tutorialHint->HintCompleted.Remove(this, &TutorialHintHandle::OnHintCompleted);
    _tutorialHint->HintCompleted.Add(this, &TutorialHintHandle::OnHintCompleted);
    _tutorialHint->Play();
  }
  void OnHintCompleted() { HintCompleted(this); }

  Ref<ITutorialHint> _tutorialHint;
  float _delayWaitTime = -1, _repeatWaitTime = -1;  // seconds; the latter from start to start
  HandleStatus _status = HandleStatus::Inactive;
  AutoTimer _waitTimer{this};
};

class InactivityHintHandle : public Component, public ITutorialHintHandle {
  DESCRIBED;

 public:
  const std::string& HintID() const override { return _tutorialHintHandle->HintID(); }
  Ref<SceneObject> HintTransform() const override { return _tutorialHintHandle->HintTransform(); }

  void Activate(bool skipDelay) override {
    // Listens first, because Activate may raise HintStarting before it returns, and that has to be
    // passed on.
    Listen(true);
    _tutorialHintHandle->Activate(skipDelay);
  }
  void Deactivate(bool stopImmediate) override {
    // Forgotten first, so that no finger still down can start the hint again when it is lifted.
    _statusOnTouchBegan.reset();
    if (_tutorialHintHandle) _tutorialHintHandle->Deactivate(stopImmediate);
    Listen(false);
  }

 protected:
  // Nobody hears of the end of a finger that a dialog or a pause has taken away.
  void OnUpdate() override {
    // OnTouchEnded empties the remembered status, so this acts once for each lost finger.
    if (_statusOnTouchBegan && TouchManager::Instance().Touches().empty()) OnTouchEnded();
  }

 private:
  using HandleStatus = TutorialHintHandle::HandleStatus;
  // Takes everything off before it adds, so activating twice still leaves one handler for each
  // event. Taking off copes without a handle or a touch manager; adding needs both.
  void Listen(bool listens) {
    if (_tutorialHintHandle) {
      _tutorialHintHandle->HintStarting.Remove(this, &InactivityHintHandle::OnHintStarting);
      _tutorialHintHandle->HintCompleted.Remove(this, &InactivityHintHandle::OnHintCompleted);
    }
    if (!TouchManager::IsInstanceNull()) {
      TouchManager::Instance().TouchBegan.Remove(this, &InactivityHintHandle::OnTouchBegan);
      TouchManager::Instance().TouchEnded.Remove(this, &InactivityHintHandle::OnTouchEnded);
    }
    if (!listens) return;
    _tutorialHintHandle->HintStarting.Add(this, &InactivityHintHandle::OnHintStarting);
    _tutorialHintHandle->HintCompleted.Add(this, &InactivityHintHandle::OnHintCompleted);
    TouchManager::Instance().TouchBegan.Add(this, &InactivityHintHandle::OnTouchBegan);
    TouchManager::Instance().TouchEnded.Add(this, &InactivityHintHandle::OnTouchEnded);
  }
  void OnHintStarting() { HintStarting(this); }
  void OnHintCompleted() { HintCompleted(this); }
  void OnTouchBegan() {
    // Only the first finger counts. It deactivates the handle, so a second one would find Inactive
    // and the wait would be forgotten.
    if (!_statusOnTouchBegan) _statusOnTouchBegan = _tutorialHintHandle->Status();
    _tutorialHintHandle->Deactivate(true);
  }
  void OnTouchEnded() {
    // An end with no touch remembered counts as Inactive and starts nothing.
    const HandleStatus before = std::exchange(_statusOnTouchBegan, {}).value_or(HandleStatus::Inactive);
    // A wait that was cut off begins again in full: with a delay of 3, a touch at 2 seconds that
    // ends at 4 brings the hint at 7. One that had begun to play returns only if the field says
    // so.
    if (before == HandleStatus::Waiting || (before == HandleStatus::Active && _restartInactivityTimerOnHintInterrupted))
      _tutorialHintHandle->Activate(false);
  }

  Ref<TutorialHintHandle> _tutorialHintHandle;
  bool _restartInactivityTimerOnHintInterrupted = false;
  // Empty means that no touch is pending; Inactive means that one came while nothing was waiting
  // or playing.
  std::optional<HandleStatus> _statusOnTouchBegan;
};

TYPE(TutorialHintHandle, "Vantor.VIX.Hints.TutorialHintHandle") {
  type.Base<Component>();
  type.Field("TutorialHint", &TutorialHintHandle::_tutorialHint);
  type.Field("DelayWaitTime", &TutorialHintHandle::_delayWaitTime);
  type.Field("RepeatWaitTime", &TutorialHintHandle::_repeatWaitTime);
}
TYPE(InactivityHintHandle, "Vantor.VIX.Hints.InactivityHintHandle") {
  type.Base<Component>();
  type.Field("TutorialHintHandle", &InactivityHintHandle::_tutorialHintHandle);
  type.Field("RestartInactivityTimerOnHintInterrupted",
             &InactivityHintHandle::_restartInactivityTimerOnHintInterrupted);
  type.Method("Activate", &InactivityHintHandle::Activate);
  type.Method("Deactivate", &InactivityHintHandle::Deactivate);
}
