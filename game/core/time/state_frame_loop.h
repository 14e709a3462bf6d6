#pragma once
// Steps all machines that want it, once a frame, before everything else in their phase.
#include <vector>

#include "game/core/time/state_machine.h"

namespace StateFrameLoop {
extern Event<> Updated;  // after the machines of the update phase

void Add(StateMachine& machine);
void Remove(StateMachine& machine);
std::vector<Ref<StateMachine>> StateMachines();
}  // namespace StateFrameLoop
