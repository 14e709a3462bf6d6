// ButtonInactivityBehaviour: notices that nobody has pressed a button for a long time, and then reminds again and
// again.
//
//   "ButtonInactivityBehaviour": { "InitialDelay": 600, "RepeatDelay": 20 }      // of the button of this object
//   "wire": [{ "on": "ButtonInactivityBehaviour.RepeatTimerCompleted", "call": "Wiggle.Do" }]
#include "authored/authoring.h"
#include "canvas/selectable.h"
#include "game/core/time/timer.h"
#include "object/type.h"

// Two timers take turns: the initial one counts from the last press, and its end starts the
// repeating one, which runs until the next press. With the default delays and no press, the first
// event comes at 600 and the reminders at 620, 640 and so on.
class ButtonInactivityBehaviour : public Component {
  DESCRIBED;

 public:
  Event<> InitialTimerCompleted, RepeatTimerCompleted;
  void Restart();

 protected:
  void OnStart() override;

 private:
  void Author(Authoring& authoring);
  Ref<Button> _button;
  float _initialDelay = 600, _repeatDelay = 20;
  AutoTimer _initialTimer{this}, _repeatTimer{this};
};

void ButtonInactivityBehaviour::OnStart() {
  if (!_button) throw NullReferenceError("_button is unassigned");
  _button->Clicked.Add(this, &ButtonInactivityBehaviour::Restart);
  // The delays are read once, here, and must be set before Restart starts the first timer.
  _initialTimer.SetDuration(_initialDelay);
  _repeatTimer.SetDuration(_repeatDelay);
  _initialTimer.Completed.Add(this, [this] {
    // Started before the event is raised, so a listener that calls Restart can still stop it. The
    // other way round, the reminders would go on after that Restart.
    _repeatTimer.Start();
    InitialTimerCompleted();
  });
  _repeatTimer.Completed.Add(this, [this] {
    _repeatTimer.Start();
    RepeatTimerCompleted();
  });
  // Counting begins at once, without waiting for a first press.
  Restart();
}

void ButtonInactivityBehaviour::Restart() {
  _initialTimer.Start();
  _repeatTimer.Stop();
}

void ButtonInactivityBehaviour::Author(Authoring& authoring) {
  authoring.Default(_button, GetComponent<Button>());
  if (!_button) authoring.Mistake("Button", "there is none");
}

TYPE(ButtonInactivityBehaviour, "Vantor.Game.Inactivity.ButtonInactivityBehaviour") {
  type.Base<Component>();
  type.Field("Button", &ButtonInactivityBehaviour::_button);
  type.Field("InitialDelay", &ButtonInactivityBehaviour::_initialDelay).NonNegative();
  type.Field("RepeatDelay", &ButtonInactivityBehaviour::_repeatDelay).NonNegative();
  type.Event("InitialTimerCompleted", &ButtonInactivityBehaviour::InitialTimerCompleted);
  type.Event("RepeatTimerCompleted", &ButtonInactivityBehaviour::RepeatTimerCompleted);
  type.Method("Restart", &ButtonInactivityBehaviour::Restart);
  type.Authoring(&ButtonInactivityBehaviour::Author);
}
