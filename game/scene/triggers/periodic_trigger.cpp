// PeriodicTrigger: what happens by itself again and again, each time after another while.
//
//   "Vantor.Triggers.Behaviours.PeriodicTrigger": { "MinInterval": 2, "MaxInterval": 5 },
//   "wire": [{ "on": "PeriodicTrigger.IntervalElapsed", "call": "Cuckoo/ClipPlayer.Play" }]
//
// Without an Interval of its own the first time comes at once.
#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"
#include "scene/component.h"

class PeriodicTrigger : public Component {
  DESCRIBED;

 public:
  Event<Ref<PeriodicTrigger>, float> IntervalElapsed;  // the seconds that it was set to

 protected:
  void OnUpdate() override;

 private:
  float _interval = 0, _minInterval = 0, _maxInterval = 0;
  float _timeElapsed = 0;
};

void PeriodicTrigger::OnUpdate() {
  _timeElapsed += Time::Delta();
  if (_timeElapsed < _interval) return;
  _timeElapsed = 0;
  const float elapsed = std::exchange(_interval, Random::Range(_minInterval, _maxInterval));
  IntervalElapsed(this, elapsed);
}

TYPE(PeriodicTrigger, "Vantor.Triggers.Behaviours.PeriodicTrigger") {
  type.Base<Component>();
  type.Field("Interval", &PeriodicTrigger::_interval).NonNegative();
  type.Field("MinInterval", &PeriodicTrigger::_minInterval).NonNegative();
  type.Field("MaxInterval", &PeriodicTrigger::_maxInterval).NonNegative();
  type.Event("IntervalElapsed", &PeriodicTrigger::IntervalElapsed);
}
