/*
 * Turns the callbacks of an animator behaviour into events, letting through only those whose flags
 * are set. Each callback packs the animator, the layer and the state or machine path into
 * arguments and gives them to Raise, which checks the flag and then tells the asset and the event.
 * The end of the transition in and the start of the transition out have no callback of their own:
 * they are found by comparing this state with the animator's current and next ones. Two booleans
 * keep each of them to once a visit and are reset on entering and on leaving.
 */
#include "game/visuals/animators/animator_state_event_invoker.h"

#include "object/type.h"

using Invoker = AnimatorStateEventInvoker;
using Flags = StateMachineBehaviourFlags;

TYPE(StateMachineBehaviourFlags, "Vantor.Animations.StateMachineBehaviourFlags") {
  // Marks the values as bits that can be combined, so a list of names in data becomes one number.
  type.Flags();
  type.Member("None", Flags::None);
  type.Member("OnStateEnter", Flags::OnStateEnter);
  type.Member("OnStateExit", Flags::OnStateExit);
  type.Member("OnStateIK", Flags::OnStateIK);
  type.Member("OnStateMove", Flags::OnStateMove);
  type.Member("OnStateUpdate", Flags::OnStateUpdate);
  type.Member("OnStateMachineEnter", Flags::OnStateMachineEnter);
  type.Member("OnStateMachineExit", Flags::OnStateMachineExit);
  type.Member("OnStateTransitionInEnded", Flags::OnStateTransitionInEnded);
  type.Member("OnStateTransitionOutStarted", Flags::OnStateTransitionOutStarted);
}
TYPE(AnimatorStateEventInvoker, "Vantor.Animations.Behaviours.AnimatorStateEventInvoker") {
  type.Base<AnimatorBehaviour>();
  type.Field("Flags", &Invoker::_flags);
  type.Field("StateEnteredEvent", &Invoker::_stateEnteredEvent);
  type.Field("StateExitedEvent", &Invoker::_stateExitedEvent);
  type.Field("StateIKEvent", &Invoker::_stateIKEvent);
  type.Field("StateMovedEvent", &Invoker::_stateMovedEvent);
  type.Field("StateTransitionInEndedEvent", &Invoker::_stateTransitionInEndedEvent);
  type.Field("StateTransitionOutStartedEvent", &Invoker::_stateTransitionOutStartedEvent);
  type.Field("StateUpdatedEvent", &Invoker::_stateUpdatedEvent);
  type.Field("StateMachineEnteredEvent", &Invoker::_stateMachineEnteredEvent);
  type.Field("StateMachineExitedEvent", &Invoker::_stateMachineExitedEvent);
}

// Takes pointers to members so that one body serves state and machine moments, whose asset, event
// and argument types differ.
template <class Asset, class Raised, class Arguments>
void Invoker::Raise(Flags flag, Asset Invoker::*asset, Raised Invoker::*event, const Arguments& arguments) {
  // A flag that is not set silences the asset and the event alike, also for handlers added in
  // code.
  if (!Has(flag)) return;
  if (const Asset heard = this->*asset) heard->Invoke(arguments);
  (this->*event)(*this, arguments);
}

void Invoker::OnEntered(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnEntered(animator, state, layer);
  // Reset before anything is raised, so a state that is entered again starts a new visit.
  _hasTransitionedIn = _isTransitioningOut = false;
  const AnimatorStateEventArgs arguments{animator, layer, state};
  Raise(Flags::OnStateEnter, &Invoker::_stateEnteredEvent, &Invoker::StateEntered, arguments);
  // Tested after StateEntered, so entering is told first. A state that is already the current one
  // when entered, with no transition, has both told in this same call.
  TestTransitionIn(arguments);
}

void Invoker::OnUpdated(Animator& animator, const StateInfo& state, int layer) {
  AnimatorBehaviour::OnUpdated(animator, state, layer);
  const AnimatorStateEventArgs arguments{animator, layer, state};
  Raise(Flags::OnStateUpdate, &Invoker::_stateUpdatedEvent, &Invoker::StateUpdated, arguments);
  TestTransitionIn(arguments);
  TestTransitionOut(arguments);
}

void Invoker::OnExited(Animator& animator, const StateInfo& state, int layer) {
  const AnimatorStateEventArgs arguments{animator, layer, state};
  // Gives a state that is cut off between two updates a last chance to tell that its transition
  // out has started, before it tells that it has exited.
  TestTransitionOut(arguments);
  Raise(Flags::OnStateExit, &Invoker::_stateExitedEvent, &Invoker::StateExited, arguments);
  // Cleared last, because the test above may just have set one of them.
  _hasTransitionedIn = _isTransitioningOut = false;
}

void Invoker::OnMoved(Animator& animator, const StateInfo& state, int layer) {
  Raise(Flags::OnStateMove, &Invoker::_stateMovedEvent, &Invoker::StateMoved,
        AnimatorStateEventArgs{animator, layer, state});
}

void Invoker::OnIK(Animator& animator, const StateInfo& state, int layer) {
  Raise(Flags::OnStateIK, &Invoker::_stateIKEvent, &Invoker::StateIK, AnimatorStateEventArgs{animator, layer, state});
}

void Invoker::OnMachineEntered(Animator& animator, NameHash path) {
  Raise(Flags::OnStateMachineEnter, &Invoker::_stateMachineEnteredEvent, &Invoker::StateMachineEntered,
        AnimatorStateMachineEventArgs{animator, path});
}

void Invoker::OnMachineExited(Animator& animator, NameHash path) {
  Raise(Flags::OnStateMachineExit, &Invoker::_stateMachineExitedEvent, &Invoker::StateMachineExited,
        AnimatorStateMachineEventArgs{animator, path});
}

void Invoker::TestTransitionIn(const AnimatorStateEventArgs& arguments) {
  if (_hasTransitionedIn || !Has(Flags::OnStateTransitionInEnded)) return;
  // While "Idle" is still mixed into "Walk", the current state is "Idle", so "Walk" waits. Once
  // the names agree, the transition has ended.
  if (arguments.Animator->CurrentState(arguments.LayerIndex).Name != arguments.StateInfo.Name) return;
  // Set before raising, so a handler that leads back here does not raise it twice.
  _hasTransitionedIn = true;
  Raise(Flags::OnStateTransitionInEnded, &Invoker::_stateTransitionInEndedEvent, &Invoker::StateTransitionInEnded,
        arguments);
}

// While the transition into it still runs, the state itself is the next one.
void Invoker::TestTransitionOut(const AnimatorStateEventArgs& arguments) {
  if (_isTransitioningOut || !Has(Flags::OnStateTransitionOutStarted)) return;
  // Without a transition there is no next state and the current one takes its place. For "Walk": a
  // next state "Run" differs and counts as leaving, while no next state and "Walk" as current does
  // not.
  const StateInfo next = arguments.Animator->NextState(arguments.LayerIndex);
  const StateInfo follower = next ? next : arguments.Animator->CurrentState(arguments.LayerIndex);
  if (follower.Name == arguments.StateInfo.Name) return;
  _isTransitioningOut = true;
  Raise(Flags::OnStateTransitionOutStarted, &Invoker::_stateTransitionOutStartedEvent,
        &Invoker::StateTransitionOutStarted, arguments);
}
