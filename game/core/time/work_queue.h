#pragma once
// WorkQueue: what an object does on request, one piece at a time: loading, saving, leaving. Each kind of work is a
// state of its machine, and between them it is idle.
//
//   _work.Add({.Name = "SavingDataState", .Begin = [this] { Save(); }, .IsDone = [this] { return _saved.IsDone(); }});
//   _work.Ended.Add(this, &Layer::OnWorkEnded);
//   _work.Ask("SavingDataState");              // begins inside the call if there is nothing else to do
//
// Nobody waits for ever: an error is logged, and the work counts as done.
#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "game/core/time/state_machine.h"

struct Work {
  std::string Name;
  std::function<void()> Begin;
  std::function<bool()> IsDone;  // asked at each step of the machine; none: done at the first
  std::function<void()> End;     // it has been left
  std::function<bool()> Fits;    // asked when its turn comes: a request that does not fit any more is dropped
  std::string Opposite;          // asking for this takes back requests for that
  bool IsRepeated = false;       // asked for twice, it is done twice; else a request that waits is enough
};

class WorkQueue : public Object {
 public:
  explicit WorkQueue(Ref<const Object> owner, std::string idle = "IdleState");

  Event<const std::string&> Ended;  // the work of this name, after its own End

  void SetName(std::string name) { _machine.SetName(std::move(name)); }  // for messages
  void Add(Work work);

  void Ask(std::string_view name);
  void Clear() { _waiting.clear(); }  // what has begun goes on

  bool IsIdle() const;
  bool IsIn(std::string_view name) const;
  bool IsAskedFor(std::string_view name) const;  // and has not begun
  const StateMachine& Machine() const { return _machine; }

 private:
  class WorkState;
  WorkState& Find(std::string_view name) const;
  void OnStateEntered(Ref<IState> state);
  void OnStateExited(Ref<IState> state);
  void BeginNext();

  Ref<const Object> _owner;
  std::string _idle;
  std::deque<WorkState*> _waiting;
  StateMachine _machine;
};
