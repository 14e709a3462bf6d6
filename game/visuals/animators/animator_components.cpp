// Small components that set parameters of animators.
//
//   "Vantor.Animations.PeriodicTrigger": { "Parameter": "Blink", "Interval": 1, "MinInterval": 1.5, "MaxInterval": 6 }
//   "AnimatorBoolSetter": {}     // "wire": [{ "on": "...", "call": "AnimatorBoolSetter.SetBoolTrue", "with": "Open" }]
#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/visuals/animators/animator_parameter.h"
#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"

namespace Vantor::Animations {
// Fires a trigger again and again, each time after another while. Data that lists no animators gets that of the object.
class PeriodicTrigger : public Component {
  // Both files of parameters meet in the two types below: one acts by itself on a timer, the other
  // only when it is called.
  DESCRIBED;

 protected:
  // Counts up to the current wait, then draws the next one and fires. With Interval 1, MinInterval
  // 1.5 and MaxInterval 6, the first firing comes after about one second, and later ones 1.5 to 6
  // seconds apart.
  void OnUpdate() override {
    _timeElapsed += Time::Delta();
    if (_timeElapsed < _interval) return;
    _interval = Random::Range(_minInterval, _maxInterval);
    // What the frame went over is dropped: 1.04 seconds against a wait of 1 starts again from 0,
    // not 0.04. An update therefore fires once at most.
    _timeElapsed = 0;
    for (const Ref<Animator>& animator : _animators)
      if (animator) animator->SetTrigger(_parameter);
  }

 private:
  // Without an animator on the object no default is offered, so the list does not get an empty
  // reference.
  void Author(Authoring& authoring) {
    if (const Ref<Animator> own = GetComponent<Animator>()) authoring.Default(_animators, std::vector{own});
  }

  std::vector<Ref<Animator>> _animators;
  AnimatorParameter _parameter;
  // _interval is the wait now running. Its authored value serves for the first firing only, since
  // each firing overwrites it with a draw between the other two.
  float _interval = 0, _minInterval = 0, _maxInterval = 0;
  float _timeElapsed = 0;
};
}  // namespace Vantor::Animations

class AnimatorBoolSetter : public Component {
  DESCRIBED;

 public:
  void SetBoolTrue(NameHash parameter) { Set(parameter, true); }
  void SetBoolFalse(NameHash parameter) { Set(parameter, false); }

 private:
  // The value is split over two public methods because a wire passes just the name. Without an
  // animator the call does nothing.
  void Set(NameHash parameter, bool value) {
    if (_animator) _animator->SetBool(parameter, value);
  }
  Ref<Animator> _animator;
};

TYPE(Vantor::Animations::PeriodicTrigger, "Vantor.Animations.PeriodicTrigger") {
  using Trigger = Vantor::Animations::PeriodicTrigger;
  type.Base<Component>();
  type.Field("Animators", &Trigger::_animators);
  type.Field("Parameter", &Trigger::_parameter);
  type.Field("Interval", &Trigger::_interval).NonNegative();
  type.Field("MinInterval", &Trigger::_minInterval).NonNegative();
  type.Field("MaxInterval", &Trigger::_maxInterval).NonNegative();
  type.Authoring(&Trigger::Author);
}
TYPE(AnimatorBoolSetter, "Vantor.Game.Animations.AnimatorBoolSetter") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorBoolSetter::_animator);
  type.Method("SetBoolTrue", &AnimatorBoolSetter::SetBoolTrue);
  type.Method("SetBoolFalse", &AnimatorBoolSetter::SetBoolFalse);
}
