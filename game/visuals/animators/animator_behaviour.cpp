#include "game/visuals/animators/animator_behaviour.h"

#include "data/text.h"
#include "game/visuals/animators/animator_parameter.h"
#include "object/type.h"

TYPE(AnimatorParameter, "Vantor.Animations.AnimatorParameter") {
  type.ShortForm("Name", &AnimatorParameter::_name);
  type.AfterLoad(&AnimatorParameter::Hash);
}
TYPE(AnimatorBehaviour, "Vantor.Animations.AnimatorBehaviour") {
  type.Base<StateBehaviour>();
  type.Field("ID", &AnimatorBehaviour::_id);
}
TYPE(ScriptableAnimatorStateEvent, "Vantor.Animations.Events.ScriptableAnimatorStateEvent") { type.Base<Asset>(); }
TYPE(ScriptableAnimatorStateMachineEvent, "Vantor.Animations.Events.ScriptableAnimatorStateMachineEvent") {
  type.Base<Asset>();
}

bool AnimatorBehaviour::IsSameID(std::string_view a, std::string_view b) {
  return Compare(a, b, TextOrder::IgnoreCase) == 0;
}

void AnimatorBehaviour::OnEntered(Animator&, const StateInfo& state, int) {
  _iteration = 0;
  _previousTime = state.Time;
}

void AnimatorBehaviour::OnUpdated(Animator& animator, const StateInfo& state, int layer) {
  _iteration = int(state.Time);
  const double time = state.Time - _iteration;
  if (state.Loops && time < _previousTime) OnLooped({animator, layer, state});
  _previousTime = time;
}
