/*
 * Each frame phase in use has one loop with a list of machines, hooked in at the front of that
 * phase. Add puts a machine on the list for its update type and makes the loop when it is first
 * needed; Step then updates the machines in the order of adding. The lists hold plain pointers, so
 * a machine must be removed before it dies, which its destructor sees to.
 */
#include "game/core/time/state_frame_loop.h"

#include <algorithm>
#include <memory>

#include "game/core/services/format.h"
#include "game/core/time/frame_loop_hooks.h"
#include "loop/session.h"
#include "object/guard.h"

namespace StateFrameLoop {
Event<> Updated;

namespace {
struct StateUpdateLoop : Object {
  explicit StateUpdateLoop(std::type_index phase) : Phase(phase) {}
  std::type_index Phase;
  std::vector<StateMachine*> Machines;
  bool IsStepping = false;

  void Step() {
    IsStepping = true;
    // Indexed with a fresh size, so a machine added during the step is updated in the same frame.
    // One whose update type was changed after adding is passed over here until it is switched off
    // and on again.
    for (size_t i = 0; i < Machines.size(); ++i)
      if (StateMachine* machine = Machines[i]; machine && machine->UpdateType() == Phase)
        Guarded(*machine, [&] { machine->Update(); });
    IsStepping = false;
    std::erase(Machines, nullptr);
    if (Phase == typeid(Phases::Update)) Updated();
  }

  // Those behind one that leaves while they are stepped keep their places, or the next one would miss its turn.
  bool Remove(const StateMachine* machine) {
    const auto place = std::find(Machines.begin(), Machines.end(), machine);
    if (place == Machines.end()) return false;
    *place = nullptr;
    if (!IsStepping) Machines.erase(place);
    return true;
  }
};
std::vector<std::shared_ptr<StateUpdateLoop>> s_loops;

const SessionReset s_stateFrameLoopReset([] {
  s_loops.clear();
  Updated.Clear();
});

std::shared_ptr<StateUpdateLoop> Find(std::type_index phase) {
  const auto found = std::find_if(s_loops.begin(), s_loops.end(), [&](auto& loop) { return loop->Phase == phase; });
  return found == s_loops.end() ? nullptr : *found;
}

std::shared_ptr<StateUpdateLoop> FindOrMake(std::type_index phase) {
  std::shared_ptr<StateUpdateLoop> loop = Find(phase);
  if (loop || !FrameLoop::Find(phase)) return loop;
  loop = s_loops.emplace_back(std::make_shared<StateUpdateLoop>(phase));
  // Index 0 puts the step before the entries already in the phase. The captured pointer keeps the
  // loop alive as long as its hook exists.
  FrameLoopHooks::Insert(phase, typeid(StateUpdateLoop), 0, {loop.get(), [loop] { loop->Step(); }});
  return loop;
}
}  // namespace

void Add(StateMachine& machine) {
  std::shared_ptr<StateUpdateLoop> loop = FindOrMake(machine.UpdateType());
  if (!loop) {
    Log::Warning(Format("Invalid update type {0} for StateMachine {1}. Default to {2}", machine.UpdateType().name(),
                        machine.Name(), TypeText(typeid(Phases::Update))));
    // The machine's own type is changed too, or Step would find that it differs from the phase and
    // skip the machine.
    machine.SetUpdateType(typeid(Phases::Update));
    loop = FindOrMake(machine.UpdateType());
  }
  if (loop && std::find(loop->Machines.begin(), loop->Machines.end(), &machine) == loop->Machines.end())
    loop->Machines.push_back(&machine);
}

void Remove(StateMachine& machine) {
  // All loops are searched, because the machine's update type may have changed since it was added.
  for (size_t i = 0; i < s_loops.size(); ++i) {
    StateUpdateLoop& loop = *s_loops[i];
    if (!loop.Remove(&machine)) continue;
    // The update loop is kept even when empty, as its step also raises Updated. During a step,
    // vacated places still count as machines, so a running loop isn't dropped.
    if (!loop.Machines.empty() || loop.Phase == typeid(Phases::Update)) return;
    FrameLoopHooks::Remove(loop.Phase, typeid(StateUpdateLoop));
    s_loops.erase(s_loops.begin() + ptrdiff_t(i));
    return;
  }
}

std::vector<Ref<StateMachine>> StateMachines() {
  std::vector<Ref<StateMachine>> machines;
  for (const auto& loop : s_loops)
    for (StateMachine* machine : loop->Machines)
      if (machine) machines.push_back(machine);
  return machines;
}
}  // namespace StateFrameLoop
