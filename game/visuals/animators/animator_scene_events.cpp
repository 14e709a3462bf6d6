// What happens in an animator, for data to wire. They stand beside it, or name it.
//
//   "AnimatorStateSceneEvent": { "BehaviourID": "Dance", "Flags": ["OnStateEnter"] }   // follows an event invoker
//   "AnimatorMomentSceneEvent": { "MomentID": "Step" }                                 // follows a moment
//   "ConditionalAnimatorStateComponent": {}                                            // answers when it is asked
//   "wire": [{ "on": "AnimatorMomentSceneEvent.MomentInvoked", "call": "AudioSource.Play" }]
//
// An event asset that states raise is heard anywhere, by a ScriptableAnimatorStateEventHandler.
#include "authored/authoring.h"
#include "game/visuals/animators/animator_moment.h"
#include "game/visuals/animators/animator_state_event_invoker.h"
#include "object/type.h"

// Passes on the moments of one AnimatorStateEventInvoker, found on the animator by its ID, so that
// objects in the scene can be wired to them. A moment has to be flagged twice to arrive: here, or
// it is not connected, and on the invoker, which raises nothing for a flag it lacks.
class AnimatorStateSceneEvent : public Component {
  DESCRIBED;

 public:
  AnimatorStateEvent StateEventFired;
  AnimatorStateMachineEvent StateMachineEventFired;

 protected:
  void OnEnabled() override {
    Follow([this](auto& from, auto& to) {
      // The component is the owner of the handler, which is how OnDisabled finds it again. The
      // captured reference is to one of this component's own two events, not to a local, so it
      // holds for as long as the component does.
      from.Add(this, [&to](IAnimatorBehaviour& sender, const auto& arguments) { to(sender, arguments); });
    });
  }
  void OnDisabled() override {
    // The lambda added above cannot be named a second time, so whatever this component owns on the
    // event is removed by owner. Handlers of other owners stay.
    Follow([this](auto& from, auto&) { from.RemoveAll(Ref<const Object>(this)); });
  }

 private:
  // Both enabling and disabling walk the same flags through here, with only the connect function
  // differing, so a moment added to this list is subscribed and unsubscribed alike.
  template <class F>
  void Follow(F connect) {
    // An animator is required and its absence throws, while an ID that no invoker answers to is
    // passed over quietly on the next lines.
    if (!_animator) throw NullArgumentError("animator");
    const auto invoker = AnimatorBehaviour::Find<AnimatorStateEventInvoker>(*_animator, _behaviourID);
    if (!invoker) return;
    using Flags = StateMachineBehaviourFlags;
    // Each flag is one bit. With OnStateEnter and OnStateExit set, _flags is 2 | 4 = 6: 6 & 2 is
    // not zero, so entering is connected, and 6 & 32 is zero, so updates are not.
    const auto state = [&](Flags flag, AnimatorStateEvent& from) {
      if (int32_t(_flags) & int32_t(flag)) connect(from, StateEventFired);
    };
    // Machine moments carry other arguments than state moments, hence a second helper and a second
    // event.
    const auto machine = [&](Flags flag, AnimatorStateMachineEvent& from) {
      if (int32_t(_flags) & int32_t(flag)) connect(from, StateMachineEventFired);
    };
    state(Flags::OnStateEnter, invoker->StateEntered);
    state(Flags::OnStateExit, invoker->StateExited);
    state(Flags::OnStateIK, invoker->StateIK);
    state(Flags::OnStateMove, invoker->StateMoved);
    state(Flags::OnStateUpdate, invoker->StateUpdated);
    machine(Flags::OnStateMachineEnter, invoker->StateMachineEntered);
    machine(Flags::OnStateMachineExit, invoker->StateMachineExited);
  }
  void Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<Animator>()); }

  Ref<Animator> _animator;
  std::string _behaviourID;
  StateMachineBehaviourFlags _flags = StateMachineBehaviourFlags::None;
};

// Passes on the Triggered event of one AnimatorMoment, picked by its ID, for as long as the
// component is enabled.
class AnimatorMomentSceneEvent : public Component {
  DESCRIBED;

 public:
  AnimatorStateEvent MomentInvoked;

 protected:
  void OnEnabled() override {
    // No moment with this ID means no subscription and no error, but a missing animator throws
    // inside Moment().
    if (const auto moment = Moment()) moment->Triggered.Add(this, &AnimatorMomentSceneEvent::OnTriggered);
  }
  void OnDisabled() override {
    // The same object and method as in OnEnabled have to be given, since that pair identifies the
    // handler to take away.
    if (const auto moment = Moment()) moment->Triggered.Remove(this, &AnimatorMomentSceneEvent::OnTriggered);
  }

 private:
  // Looked up at each call and not kept, so the component holds no moment between enabling and
  // disabling.
  Ref<AnimatorMoment> Moment() const {
    if (!_animator) throw NullArgumentError("animator");
    return AnimatorBehaviour::Find<AnimatorMoment>(*_animator, _momentID);
  }
  void OnTriggered(IAnimatorBehaviour& sender, const AnimatorStateEventArgs& arguments) {
    MomentInvoked(sender, arguments);
  }
  void Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<Animator>()); }

  Ref<Animator> _animator;
  std::string _momentID;
};

class ConditionalAnimatorStateComponent : public Component {
  DESCRIBED;

 public:
  Event<const std::string&> OnStateConfirmed, OnStateNotConfirmed;

  // Answers only at the time of the call and only when the answer is yes. With "Idle" current,
  // asking for "Idle" raises OnStateConfirmed, and asking for "Dance" raises nothing at all.
  void ConfirmAnimationState(const std::string& state) {
    if (_animator && _animator->CurrentState(_layerIndex).Is(state)) OnStateConfirmed(state);
  }
  // The counterpart, silent when the state is the current one. Without an animator it is silent
  // too, so silence does not prove that the state is playing.
  void ConfirmNotAnimationState(const std::string& state) {
    if (_animator && !_animator->CurrentState(_layerIndex).Is(state)) OnStateNotConfirmed(state);
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<Animator>()); }
  Ref<Animator> _animator;
  // The one layer that both questions look at; states on other layers do not count.
  int32_t _layerIndex = 0;
};

// Not of an animator, but of its object.
class EnableEventsBehaviour : public Component {
  DESCRIBED;

 public:
  Event<> Enabled, Disabled;

 protected:
  void OnEnabled() override { Enabled(); }
  void OnDisabled() override { Disabled(); }
};

// Adds only a concrete argument type to the template, so that data has a type to name.
class ScriptableAnimatorStateEventHandler : public ScriptableEventHandler<AnimatorStateEventArgs> {
  DESCRIBED;
};

class ScriptableAnimatorStateMachineEventHandler : public ScriptableEventHandler<AnimatorStateMachineEventArgs> {
  DESCRIBED;
};

// The event and the response come from the template base, but they are described on each concrete
// handler, with Component given as the base.
TYPE(ScriptableAnimatorStateMachineEventHandler,
     "Vantor.Animations.Events.ScriptableAnimatorStateMachineEventHandler") {
  type.Base<Component>();
  type.Field("Event", &ScriptableAnimatorStateMachineEventHandler::_event);
  type.Event("Response", &ScriptableAnimatorStateMachineEventHandler::Response);
}
TYPE(ScriptableAnimatorStateEventHandler, "Vantor.Animations.Events.ScriptableAnimatorStateEventHandler") {
  type.Base<Component>();
  type.Field("Event", &ScriptableAnimatorStateEventHandler::_event);
  type.Event("Response", &ScriptableAnimatorStateEventHandler::Response);
}
TYPE(AnimatorStateSceneEvent, "Vantor.Game.Animations.AnimatorStateSceneEvent") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorStateSceneEvent::_animator);
  type.Field("BehaviourID", &AnimatorStateSceneEvent::_behaviourID);
  type.Field("Flags", &AnimatorStateSceneEvent::_flags);
  type.Event("StateEventFired", &AnimatorStateSceneEvent::StateEventFired);
  type.Event("StateMachineEventFired", &AnimatorStateSceneEvent::StateMachineEventFired);
  type.Authoring(&AnimatorStateSceneEvent::Author);
}
TYPE(AnimatorMomentSceneEvent, "Vantor.Game.Animations.AnimatorMomentSceneEvent") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorMomentSceneEvent::_animator);
  type.Field("MomentID", &AnimatorMomentSceneEvent::_momentID);
  type.Event("MomentInvoked", &AnimatorMomentSceneEvent::MomentInvoked);
  type.Authoring(&AnimatorMomentSceneEvent::Author);
}
TYPE(ConditionalAnimatorStateComponent, "Vantor.Game.Animations.ConditionalAnimatorStateComponent") {
  type.Base<Component>();
  type.Field("Animator", &ConditionalAnimatorStateComponent::_animator);
  // A negative layer is refused in data; there is no upper limit here, as the number of layers
  // depends on the controller.
  type.Field("LayerIndex", &ConditionalAnimatorStateComponent::_layerIndex).NonNegative();
  type.Event("OnStateConfirmed", &ConditionalAnimatorStateComponent::OnStateConfirmed);
  type.Event("OnStateNotConfirmed", &ConditionalAnimatorStateComponent::OnStateNotConfirmed);
  // Described as methods so that a wire in data can call them with the name of a state.
  type.Method("ConfirmAnimationState", &ConditionalAnimatorStateComponent::ConfirmAnimationState);
  type.Method("ConfirmNotAnimationState", &ConditionalAnimatorStateComponent::ConfirmNotAnimationState);
  type.Authoring(&ConditionalAnimatorStateComponent::Author);
}
TYPE(EnableEventsBehaviour, "Vantor.Game.Animations.EnableEventsBehaviour") {
  type.Base<Component>();
  type.Event("Enabled", &EnableEventsBehaviour::Enabled);
  type.Event("Disabled", &EnableEventsBehaviour::Disabled);
}
