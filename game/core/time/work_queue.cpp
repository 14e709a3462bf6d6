/*
 * Runs requested work one piece at a time as states of a machine. A request waits in a list until
 * the machine is idle; entering its state begins the work, and each step asks whether it is done.
 * Going back to idle ends it and takes the next request.
 */
#include "game/core/time/work_queue.h"

#include <algorithm>

#include "object/guard.h"

class WorkQueue::WorkState : public State {
 public:
  WorkState(WorkQueue& queue, Work work) : State(work.Name), What(std::move(work)), _queue(queue) {}

  const Work What;

  void Enter() override {
    // The same state object serves each request for this work, so the last result has to be
    // cleared.
    _isDone = false;
    State::Enter();
    if (What.Begin && !Guarded(_queue._owner, What.Begin)) _isDone = true;
  }

  std::string Update() override {
    State::Update();
    const auto ask = [this] { _isDone = !What.IsDone || What.IsDone(); };
    // Work that failed to begin is not asked whether it is done; the step goes straight back to
    // idle.
    if (!_isDone && !Guarded(_queue._owner, ask)) _isDone = true;
    return _isDone ? _queue._idle : Name();
  }

 private:
  WorkQueue& _queue;
  bool _isDone = false;
};

WorkQueue::WorkQueue(Ref<const Object> owner, std::string idle)
    : _owner(owner), _idle(std::move(idle)), _machine(owner) {
  _machine.Add(std::make_shared<State>(_idle));
  _machine.SetState(_idle);
  _machine.StateEntered.Add(this, &WorkQueue::OnStateEntered);
  _machine.StateExited.Add(this, &WorkQueue::OnStateExited);
}

void WorkQueue::Add(Work work) { _machine.Add(std::make_shared<WorkState>(*this, std::move(work))); }

WorkQueue::WorkState& WorkQueue::Find(std::string_view name) const {
  const Ref<WorkState> state = _machine.Get(name).As<WorkState>();
  if (!state) throw ArgumentError("name", "There is no work called " + std::string(name));
  return *state;
}

bool WorkQueue::IsIn(std::string_view name) const {
  const Ref<IState> state = _machine.GetState();
  return state && state->Name() == name;
}
bool WorkQueue::IsIdle() const { return IsIn(_idle); }
bool WorkQueue::IsAskedFor(std::string_view name) const {
  return std::find(_waiting.begin(), _waiting.end(), &Find(name)) != _waiting.end();
}

void WorkQueue::Ask(std::string_view name) {
  WorkState& wanted = Find(name);
  std::erase_if(_waiting, [&](WorkState* other) { return other->Name() == wanted.What.Opposite; });
  // Only waiting requests count here: work that has begun is no longer in the list and can be
  // asked for again. The pointers stay valid because the machine owns the states.
  if (wanted.What.IsRepeated || !IsAskedFor(name)) _waiting.push_back(&wanted);
  if (IsIdle()) BeginNext();
}

void WorkQueue::BeginNext() {
  while (!_waiting.empty()) {
    WorkState& next = *_waiting.front();
    // The reference is to the state, not to its place in the list, so it outlives the removal.
    _waiting.pop_front();
    if (next.What.Fits && !next.What.Fits()) continue;
    _machine.SetAutoUpdateEnabled(true);
    return _machine.SetState(next.Name());
  }
  // With nothing left to do, the machine is not stepped at all.
  _machine.SetAutoUpdateEnabled(false);
}

void WorkQueue::OnStateEntered(Ref<IState> state) {
  if (state->Name() == _idle) BeginNext();
}

void WorkQueue::OnStateExited(Ref<IState> state) {
  const Ref<WorkState> work = state.As<WorkState>();
  // The idle state is no work and has no end to report.
  if (!work) return;
  if (work->What.End) Guarded(_owner, work->What.End);
  // Guarded apart from End, so listeners hear of the work even if its End has failed.
  Guarded(_owner, [&] { Ended(work->Name()); });
}
