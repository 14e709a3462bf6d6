/*
 * Changes parameters or raises events at the moments of a state that data picks by flags. The
 * animator's callbacks reach At in the base class, which calls Apply if the flag of that moment is
 * set. Each class below supplies its own Apply: a random float, a random int, a reset of triggers,
 * or an event drawn from a bag. Several flags may be set, and Apply then runs at each of their
 * moments.
 */
#include "game/core/services/event_asset.h"
#include "game/core/values/shuffle_bag.h"
#include "game/visuals/animators/animator_modifier.h"
#include "game/visuals/animators/animator_parameter.h"
#include "object/type.h"

TYPE(AnimatorModifier, "Vantor.Animations.Behaviours.AnimatorModifier") {
  type.Base<AnimatorBehaviour>();
  type.Field("Flags", &AnimatorModifier::_flags);
}

// AnimatorBehaviour has its turn first, so its own work on entering is done before Apply changes
// anything. A subclass that overrides this has to call it, or its OnStateEnter flag has no effect.
void AnimatorModifier::OnEntered(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnEntered(animator, state, layer);
  At(Flags::OnStateEnter, animator);
}
// With OnStateUpdate set, Apply runs on each update of the state: a randomizer then draws a new
// value every time, not once a visit.
void AnimatorModifier::OnUpdated(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnUpdated(animator, state, layer);
  At(Flags::OnStateUpdate, animator);
}

class FloatParameterRandomizer : public AnimatorModifier {
  DESCRIBED;

 public:
  void Apply(Animator& animator) override { animator.SetFloat(_parameter, Random::Range(_minValue, _maxValue)); }

 private:
  AnimatorParameter _parameter;
  float _minValue = 0, _maxValue = 0;
};

class IntParameterRandomizer : public AnimatorModifier {
  DESCRIBED;

 public:
  // The upper end of an integer range is left out of the draw, hence the added one: 0 and 2 become
  // Range(0, 3), which gives 0, 1 or 2. _maxValue has to stay below the largest int32_t for the
  // sum to fit.
  void Apply(Animator& animator) override { animator.SetInt(_parameter, Random::Range(_minValue, _maxValue + 1)); }

 private:
  AnimatorParameter _parameter;
  int32_t _minValue = 0, _maxValue = 0;  // both can come
};

// A trigger that no transition has used stays up, and would act much later.
class ResetTriggerModifier : public AnimatorModifier {
  DESCRIBED;

 public:
  // The two settings are independent: the named trigger is reset first, then all of them if that
  // is asked for.
  void Apply(Animator& animator) override {
    if (!_parameterToReset.Name().empty()) animator.ResetTrigger(_parameterToReset);
    // An empty handle covers both cases that end here: not all are to be reset, or the animator
    // has no controller to list them.
    const Handle<Controller> controller = _resetAllTriggers ? animator.GetController() : Handle<Controller>();
    if (!controller) return;
    for (const ParameterInfo& parameter : controller->Parameters())
      if (parameter.Kind == ParameterKind::Trigger) animator.ResetTrigger(parameter.Id);
  }

 private:
  bool _resetAllTriggers = false;
  AnimatorParameter _parameterToReset;
};

// Each of its events once before any comes again.
class RandomScriptableEventInvoker : public AnimatorModifier {
  DESCRIBED;

 public:
  // The bag is filled at the first call, when the events have come from data. A drawn asset that
  // is missing or is no IEvent is passed over without a second draw, so that call raises nothing.
  void Apply(Animator&) override {
    if (_bag.Source.empty()) _bag.Source = _events;
    const Handle<Asset> drawn = _bag.GetNext();
    if (const Ref<IEvent> event = Ref<Asset>(drawn).As<IEvent>()) event->Invoke();
  }

 private:
  std::vector<Handle<Asset>> _events;
  // Kept between calls, so the round goes on over later visits of the state instead of starting
  // anew with each.
  ShuffleBag<Handle<Asset>> _bag;
};

TYPE(FloatParameterRandomizer, "Vantor.Animations.Behaviours.FloatParameterRandomizer") {
  type.Base<AnimatorModifier>();
  type.Field("Parameter", &FloatParameterRandomizer::_parameter);
  type.Field("MinValue", &FloatParameterRandomizer::_minValue);
  type.Field("MaxValue", &FloatParameterRandomizer::_maxValue);
}
TYPE(IntParameterRandomizer, "Vantor.Animations.Behaviours.IntParameterRandomizer") {
  type.Base<AnimatorModifier>();
  type.Field("Parameter", &IntParameterRandomizer::_parameter);
  type.Field("MinValue", &IntParameterRandomizer::_minValue);
  type.Field("MaxValue", &IntParameterRandomizer::_maxValue);
}
TYPE(ResetTriggerModifier, "Vantor.Animations.Behaviours.ResetTriggerModifier") {
  type.Base<AnimatorModifier>();
  type.Field("ResetAllTriggers", &ResetTriggerModifier::_resetAllTriggers);
  type.Field("ParameterToReset", &ResetTriggerModifier::_parameterToReset);
}
TYPE(RandomScriptableEventInvoker, "Vantor.Animations.Behaviours.RandomScriptableEventInvoker") {
  type.Base<AnimatorModifier>();
  type.Field("Events", &RandomScriptableEventInvoker::_events);
}
