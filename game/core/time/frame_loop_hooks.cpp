#include "game/core/time/frame_loop_hooks.h"

#include <algorithm>

#include "object/error.h"

namespace FrameLoopHooks {
void Insert(std::type_index phase, std::type_index type, int index, std::function<void()> update) {
  if (index < 0) throw RangeError("index");
  LoopPhase* found = FrameLoop::Find(phase);
  if (!found) return;
  if (size_t(index) > found->Entries.size()) throw RangeError("index");
  found->Entries.insert(found->Entries.begin() + index, {type, std::move(update)});
}

void Add(std::type_index phase, std::type_index type, std::function<void()> update) {
  if (LoopPhase* found = FrameLoop::Find(phase)) found->Entries.push_back({type, std::move(update)});
}

void Remove(std::type_index phase, std::type_index type) {
  LoopPhase* found = FrameLoop::Find(phase);
  const int index = found ? GetSubsystemIndex(*found, type) : -1;
  if (index >= 0) found->Entries.erase(found->Entries.begin() + index);
}

int GetSubsystemIndex(const LoopPhase& phase, std::type_index type) {
  const auto found = std::find_if(phase.Entries.begin(), phase.Entries.end(),
                                  [&](const LoopEntry& entry) { return entry.Identity == type; });
  return found == phase.Entries.end() ? -1 : int(found - phase.Entries.begin());
}
}  // namespace FrameLoopHooks
