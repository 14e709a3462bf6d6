/*
 * A switch by name runs in two halves: SetState notes the wanted name and tells the current state
 * to exit, and OnExited enters the new one once that state raises Exited. Update feeds the same
 * path with the name that the current state returns. States and handlers may remove a state or
 * destroy the machine, so shared copies are held across such calls and a reference to the machine
 * is checked after them.
 */
#include "game/core/time/state_machine.h"

#include <algorithm>

#include "data/text.h"
#include "game/core/time/state_frame_loop.h"

StateMachine::~StateMachine() { SetAutoUpdateEnabled(false); }

void StateMachine::Add(std::shared_ptr<IState> state) {
  if (!state) throw NullArgumentError("state");
  if (FindState(state->Name()))
    throw ArgumentError("state", "Could not add state $" + state->Name() +
                                     ". A state with the same name already exists in the " + _name + " StateMachine.");
  state->Entered.Add(this, &StateMachine::OnEntered);
  state->Exited.Add(this, &StateMachine::OnExited);
  _states.push_back(std::move(state));
}

std::shared_ptr<IState> StateMachine::FindState(std::string_view name) const {
  const auto found = std::find_if(_states.begin(), _states.end(), [&](const auto& state) {
    return state->Name() == name || Compare(state->Name(), name, TextOrder::IgnoreCase) == 0;
  });
  return found == _states.end() ? nullptr : *found;
}

Ref<IState> StateMachine::Get(std::string_view name) const { return FindState(name).get(); }

void StateMachine::Remove(IState& state) {
  const std::shared_ptr<IState> known = FindState(state.Name());
  if (!known) return;
  state.Entered.Remove(this, &StateMachine::OnEntered);
  state.Exited.Remove(this, &StateMachine::OnExited);
  std::erase(_states, known);
}

void StateMachine::SetState(std::string_view name) {
  // With no current state the switch is immediate. If "Closed" is slow to exit, the first
  // SetState("Open") calls its Exit, and a second one enters "Open" without waiting.
  if (!_state || (_nextState && *_nextState == name)) return ChangeTo(name);
  _nextState = name;
  const std::shared_ptr<IState> state = _state;  // may leave the machine, or end it
  state->Exit();
}

void StateMachine::ChangeTo(std::string_view name) {
  const std::shared_ptr<IState> state = FindState(name);
  _nextState.reset();  // before entering: the new state may ask for another
  _state = state;
  if (state) state->Enter();
}

void StateMachine::OnExited(Ref<IState> state) {
  // A state can be shared with other machines or report late after a forced switch, so an exit of
  // any but the current one is ignored.
  if (!_state || state.Get() != _state.get()) return;
  // Cleared before the event, so a handler that calls SetState enters its state at once. That also
  // resets _nextState, and the check below then prevents a second switch.
  const std::shared_ptr<IState> kept = std::exchange(_state, nullptr);
  const Ref<StateMachine> self = this;
  StateExited(state);
  if (!self || !_nextState) return;
  const std::string next = *_nextState;
  ChangeTo(next);
}

void StateMachine::Update() {
  if (!_state || !_owner) return;
  const Ref<StateMachine> self = this;
  const std::shared_ptr<IState> state = _state;
  try {
    const std::string next = state->Update();
    if (!self) return;
    if (!_state) throw NullReferenceError("State is null returning from Update().");
    if (next != _state->Name()) SetState(next);
  } catch (...) {
    // Without this, the frame loop would step the failing state again in the next frame.
    if (self) SetAutoUpdateEnabled(false);
    throw;
  }
}

void StateMachine::SetAutoUpdateEnabled(bool isEnabled) {
  if (_isAutoUpdateEnabled == isEnabled) return;
  _isAutoUpdateEnabled = isEnabled;
  if (isEnabled) {
    StateFrameLoop::Add(*this);
  } else {
    StateFrameLoop::Remove(*this);
  }
}
