#pragma once
// WorkQueue: what an object does on request, one piece at a time: loading, saving, leaving. Each kind of work is a
// state of its machine; between them it stands in "IdleState", or whatever that is called.
//
//   _work.Add({.Name = "SavingDataState", .Begin = [this] { Save(); }, .IsDone = [this] { return _saved.IsDone(); }});
//   _work.Ended.Add(this, &Layer::OnWorkEnded);
//   _work.Ask("SavingDataState");              // begins inside the call if there is nothing else to do
//
// Work never gets stuck by an error: that is logged, and the work counts as done.
#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "game/core/time/state_machine.h"

struct Work {
  std::string Name;
  std::function<void()> Begin;
  std::function<bool()> IsDone;  // asked once a frame, from the next one on; none: done by then
  std::function<void()> End;     // before Ended is raised
  std::function<bool()> Fits;    // asked when its turn comes: what does not fit any more is dropped
  std::string Opposite;          // asking for this takes back requests for that
  bool IsRepeated = false;       // asked twice, it is done twice; else the first request is enough
};

class WorkQueue : public Object {
 public:
  explicit WorkQueue(Ref<const Object> owner, std::string idle = "IdleState");

  Event<const std::string&> Ended;  // by name: the work has been left

  void SetName(std::string name) { _machine.SetName(std::move(name)); }  // for messages
  void Add(Work work);

  void Ask(std::string_view name);  // an unknown name is an ArgumentError
  void Clear() { _waiting.clear(); }

  bool IsIdle() const { return IsIn(_idle); }
  bool IsIn(std::string_view name) const;
  bool IsWaitingFor(std::string_view name) const;
  const StateMachine& Machine() const { return _machine; }

 private:
  class WorkState;
  void OnStateEntered(Ref<IState> state);
  void OnStateExited(Ref<IState> state);
  void BeginNext();

  Ref<const Object> _owner;
  std::string _idle;
  std::deque<std::string> _waiting;
  StateMachine _machine;
};
