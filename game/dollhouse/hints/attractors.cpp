// WiggleTweenAttractor: one wiggle, to be noticed. AttractorTimer asks for it again and again, until a child has found
// what it is for:
//
//   "AttractorTimer": { "Attractor": ".", "Duration": 20 }
//   { "on": "VUIButton.Released", "call": "AttractorTimer.SilenceForSession", "with": true }
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/core/time/timer.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/component.h"

namespace {
// Read only in StartTimer, so a timer that is enabled later stays still as well.
bool s_isSilenced = false;  // all timers
const SessionReset s_silenceReset([] { s_isSilenced = false; });
}  // namespace

class WiggleTweenAttractor : public Component {
  DESCRIBED;

 public:
  Event<Ref<WiggleTweenAttractor>> WiggleDone, WiggleStarted;

  // A call during a wiggle is dropped and raises no second WiggleStarted. With a timer of 0.6
  // seconds and a wiggle of 1, the one begun at 0.6 swallows the call at 1.2, and the next begins
  // at 1.8.
  void Attract() {
    if (_tween.IsPlaying()) return;
    // Stored before WiggleStarted is raised, so a listener that calls Attract again meets the
    // check above.
    _tween = Tweens::PunchRotation(_target, _strength, _duration, _vibrato, _elasticity)
                 .Then({this, &WiggleTweenAttractor::OnDone});
    WiggleStarted(this);
  }

 protected:
  // The tween's callback is bound to this component, so it must not outlive it.
  void OnDestroyed() override { _tween.Stop(); }

 private:
  void OnDone() { WiggleDone(this); }
  void Author(Authoring& authoring) { authoring.Default(_target, Ref<SceneObject>(OwnObject())); }

  Ref<SceneObject> _target;  // left out: its own object
  float _duration = 1;
  Vec3 _strength{0, 0, 16};  // degrees
  int _vibrato = 8;
  float _elasticity = 0.15f;
  Tween _tween;
};

class AttractorTimer : public Component {
  DESCRIBED;

 public:
  // All of them, until the program ends.
  void SilenceForSession(bool isSilenced) {
    if (isSilenced) _timer.Stop();
    // Has to be set before the last line: StartTimer reads it, and so refuses after true and
    // starts after false.
    s_isSilenced = isSilenced;
    // A countdown that runs already is left alone.
    if (IsActiveAndEnabled() && !_timer.IsStarted()) StartTimer();
  }

 protected:
  // The duration is handed over once, here. The handler is added here too and not in OnEnabled,
  // which can come many times and would add it again.
  void OnWake() override {
    _timer.SetDuration(_duration);
    _timer.Completed.Add(this, &AttractorTimer::OnTimerCompleted);
  }
  void OnEnabled() override { StartTimer(); }
  void OnDisabled() override { _timer.Stop(); }
  void OnDestroyed() override { _timer.Dispose(); }

 private:
  void StartTimer() {
    if (!s_isSilenced) _timer.Start();
  }
  // The timer runs once for each start, so it is started anew here. The wiggle's own length adds
  // nothing: 20 seconds lie between two calls, not 21. Without an attractor it goes on counting.
  void OnTimerCompleted() {
    if (_attractor) _attractor->Attract();
    StartTimer();
  }

  Ref<WiggleTweenAttractor> _attractor;
  float _duration = 0;
  AutoTimer _timer{this};
};

TYPE(WiggleTweenAttractor, "Vantor.VIX.Hints.WiggleTweenAttractor") {
  type.Base<Component>();
  type.Field("Target", &WiggleTweenAttractor::_target);
  type.Field("Duration", &WiggleTweenAttractor::_duration).NonNegative();
  type.Field("Strength", &WiggleTweenAttractor::_strength);
  type.Field("Vibrato", &WiggleTweenAttractor::_vibrato);
  type.Field("Elasticity", &WiggleTweenAttractor::_elasticity);
  type.Event("WiggleDone", &WiggleTweenAttractor::WiggleDone);
  type.Event("WiggleStarted", &WiggleTweenAttractor::WiggleStarted);
  type.Method("Attract", &WiggleTweenAttractor::Attract);
  type.Authoring(&WiggleTweenAttractor::Author);
}
TYPE(AttractorTimer, "Vantor.VIX.Hints.AttractorTimer") {
  type.Base<Component>();
  type.Field("Attractor", &AttractorTimer::_attractor);
  type.Field("Duration", &AttractorTimer::_duration).NonNegative();
  type.Method("SilenceForSession", &AttractorTimer::SilenceForSession);
}
