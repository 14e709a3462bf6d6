/*
 * A context holds a list of states and steps one of them per frame. OnUpdate first looks at
 * IsDone: if it is set, the state ends, the one that GetNextStateId names begins, and that one is
 * updated in the same frame. States are looked up by StateId, and OnWake drops empty references
 * before it links them to the context. The pause flag is static, so it is put back on a session
 * reset, as is the id counter.
 */
#include "game/core/time/component_states.h"

#include <algorithm>

#include "loop/session.h"
#include "object/type.h"

TYPE(Vantor::Patterns::States::State, "Vantor.Patterns.States.State") {
  using Vantor::Patterns::States::State;
  type.Base<SubjectObserver>();
  type.Field("StateId", &State::StateId);
  type.Field("NextStateID", &State::NextStateID);
}
TYPE(Vantor::Patterns::States::Context, "Vantor.Patterns.States.Context") {
  type.Base<SubjectObserver>();
  type.Field("States", &Vantor::Patterns::States::Context::States);
}

namespace Vantor::Patterns::States {
namespace {
int32_t s_nextContextID = 0;
const SessionReset s_componentStatesReset([] {
  s_nextContextID = 0;
  Context::IsPaused = false;
});
}  // namespace

void State::OnBegin() {
  if (const auto begin = OnStateBegin) begin(*this);
  IsRunning = true;
  IsDone = false;
}

void State::OnEnd() {
  IsRunning = false;
  // Emptied before the call, so a handler that the callback sets for the next end is kept.
  if (const auto done = std::exchange(OnStateDone, nullptr)) done();
}

void Context::OnWake() {
  AssignContextToAllStates();
  ContextID = s_nextContextID++;
}

void Context::AssignContextToAllStates() {
  std::erase_if(States, [](const Ref<State>& state) { return !state; });
  for (const Ref<State>& state : States) state->AssignContext(this);
}

Ref<State> Context::GetState(std::string_view stateId) const {
  const auto found = std::find_if(States.begin(), States.end(),
                                  [&](const Ref<State>& state) { return state && state->StateId == stateId; });
  return found == States.end() ? Ref<State>() : *found;
}

void Context::SetCurrentState(std::string_view stateId) {
  const std::string id(stateId);  // it may belong to the state that ends
  if (_currentState) {
    _currentState->OnEnd();
    // Checked again, because OnEnd can run a callback that switches the context and leaves it
    // without a state.
    if (_currentState) _previousStateId = _currentState->StateId;
  }
  _currentState = GetState(id);
  if (_currentState) _currentState->OnBegin();
}

void Context::OnUpdate() {
  if (IsPaused || !_currentState) return;
  if (_currentState->IsDone) SetCurrentState(_currentState->GetNextStateId());
  if (_currentState) _currentState->UpdateState();
}

void Context::OnLateUpdate() {
  if (!IsPaused && _currentState) _currentState->LateUpdateState();
}
}  // namespace Vantor::Patterns::States
