// ParameterSetter: sets parameters and layer weights at chosen moments of a state, in the order of its list.
//
//   "behaviours": [{ "type": "ParameterSetter", "Flags": ["OnStateEnter"],
//     "ParameterValues": [{ "type": "BoolParameterValue", "ParameterName": "Busy", "ParameterValue": true },
//                         { "type": "LayerWeightValue", "LayerIndex": 3, "LayerWeight": 0 }] }]
#include <algorithm>

#include "animation/tween.h"
#include "game/visuals/animators/animator_parameter.h"
#include "game/visuals/animators/animator_state_event_invoker.h"
#include "object/type.h"

// One thing to set on an animator. Apply is const, so the same value can be applied at each visit
// without being used up.
class IAnimatorParameterValue {
 public:
  // The lists below own their values through pointers to this base, so deleting one has to reach
  // the derived destructor, which frees the name it holds.
  virtual ~IAnimatorParameterValue() = default;
  virtual void Apply(Animator& animator) const = 0;
};

struct BoolParameterValue : IAnimatorParameterValue {
  // Converts to its hash in the call below, so applying the value does not hash the text again.
  AnimatorParameter ParameterName;
  bool ParameterValue = false;
  void Apply(Animator& animator) const override { animator.SetBool(ParameterName, ParameterValue); }
};
struct FloatParameterValue : IAnimatorParameterValue {
  AnimatorParameter ParameterName;
  float ParameterValue = 0;
  void Apply(Animator& animator) const override { animator.SetFloat(ParameterName, ParameterValue); }
};
struct IntParameterValue : IAnimatorParameterValue {
  AnimatorParameter ParameterName;
  int32_t ParameterValue = 0;
  void Apply(Animator& animator) const override { animator.SetInt(ParameterName, ParameterValue); }
};
// Has no value to give, as a trigger is only ever set here.
struct TriggerParameterValue : IAnimatorParameterValue {
  AnimatorParameter ParameterName;
  void Apply(Animator& animator) const override { animator.SetTrigger(ParameterName); }
};
// Goes on to its end also when the state has been left.
struct LayerWeightValue : IAnimatorParameterValue {
  int32_t LayerIndex = 0;  // a higher one means the last
  float LayerWeight = 0, TransitionDuration = 0.25f;
  void Apply(Animator& animator) const override {
    // Without layers the upper bound below would be -1, under the lower bound of 0, which
    // std::clamp does not allow.
    if (!animator.LayerCount()) return;
    // With 3 layers, 7 becomes 2 and -1 becomes 0.
    const int layer = std::clamp(LayerIndex, 0, animator.LayerCount() - 1);
    // A duration of zero or less sets the weight at once, without a tween.
    if (TransitionDuration <= 0) return animator.SetLayerWeight(layer, LayerWeight);
    Animator* target = &animator;
    // Starts from the weight the layer has now, so the fade does not jump when the layer is
    // between two weights. The lambda copies the target and the layer and does not use this value
    // again.
    Tweens::Value(animator.LayerWeight(layer), LayerWeight, TransitionDuration,
                  {target, [target, layer](float weight) { target->SetLayerWeight(layer, weight); }});
  }
};

// Values by a name, for whoever has a use for them.
struct ParameterSet {
  std::string SetName;
  std::vector<std::unique_ptr<IAnimatorParameterValue>> Parameters;
};
// An asset that holds several sets, each found under its own SetName and owning its values.
class ParameterSetAsset : public Asset {
 public:
  std::vector<ParameterSet> ParameterSets;
};

// The moments are those of an event invoker, which also knows when transitions begin and end.
class ParameterSetter : public AnimatorStateEventInvoker {
  DESCRIBED;

 public:
  // Subscribes to every moment of its own base, whichever flags are set. The flags are read only
  // when a moment comes, in Raise, so data that is loaded after construction still decides which
  // moments apply the values.
  ParameterSetter() {
    for (AnimatorStateEvent* moment : {&StateEntered, &StateExited, &StateIK, &StateMoved, &StateTransitionInEnded,
                                       &StateTransitionOutStarted, &StateUpdated})
      moment->Add(this, [this](IAnimatorBehaviour&, const AnimatorStateEventArgs& at) { Apply(*at.Animator); });
    // A loop of its own because machine events pass other arguments; both lead to the same Apply.
    for (AnimatorStateMachineEvent* moment : {&StateMachineEntered, &StateMachineExited})
      moment->Add(this, [this](IAnimatorBehaviour&, const AnimatorStateMachineEventArgs& at) { Apply(*at.Animator); });
  }

 private:
  void Apply(Animator& animator) {
    // The order matters when two entries set the same parameter: "Busy" true followed by "Busy"
    // false leaves it false. Empty entries are skipped.
    for (const auto& value : _parameterValues)
      if (value) value->Apply(animator);
  }
  // Held by pointer because the entries are of different types, chosen by "type" in data.
  std::vector<std::unique_ptr<IAnimatorParameterValue>> _parameterValues;
};

TYPE(BoolParameterValue, "Vantor.Game.Animations.BoolParameterValue") {
  type.Field("ParameterName", &BoolParameterValue::ParameterName);
  type.Field("ParameterValue", &BoolParameterValue::ParameterValue);
}
TYPE(FloatParameterValue, "Vantor.Game.Animations.FloatParameterValue") {
  type.Field("ParameterName", &FloatParameterValue::ParameterName);
  type.Field("ParameterValue", &FloatParameterValue::ParameterValue);
}
TYPE(IntParameterValue, "Vantor.Game.Animations.IntParameterValue") {
  type.Field("ParameterName", &IntParameterValue::ParameterName);
  type.Field("ParameterValue", &IntParameterValue::ParameterValue);
}
TYPE(TriggerParameterValue, "Vantor.Game.Animations.TriggerParameterValue") {
  type.Field("ParameterName", &TriggerParameterValue::ParameterName);
}
TYPE(LayerWeightValue, "Vantor.Game.Animations.LayerWeightValue") {
  type.Field("LayerIndex", &LayerWeightValue::LayerIndex);
  type.Field("LayerWeight", &LayerWeightValue::LayerWeight);
  // An entry that leaves this out fades over 0.25; 0 has to be written to switch at once.
  type.Field("TransitionDuration", &LayerWeightValue::TransitionDuration);
}
TYPE(ParameterSet, "Vantor.Game.Animations.ParameterSet") {
  type.Field("SetName", &ParameterSet::SetName);
  type.Field("Parameters", &ParameterSet::Parameters);
}
TYPE(ParameterSetAsset, "Vantor.Game.Animations.ParameterSetAsset") {
  type.Base<Asset>();
  type.Field("ParameterSets", &ParameterSetAsset::ParameterSets);
}
TYPE(ParameterSetter, "Vantor.Game.Animations.Behaviours.ParameterSetter") {
  // The base brings the "Flags" field and the event assets, so a setter can also raise assets. An
  // asset is invoked before the values are applied, as Raise tells it first.
  type.Base<AnimatorStateEventInvoker>();
  type.Field("ParameterValues", &ParameterSetter::_parameterValues);
}
