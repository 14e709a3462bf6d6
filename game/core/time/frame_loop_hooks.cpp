/*
 * Callbacks become entries in a phase of the frame loop, each wrapped in a Hook that looks at its
 * owner on every run. When the owner is gone, the hook logs a warning and takes itself out instead
 * of calling. Add and Remove do nothing for a phase that the loop doesn't have.
 */
#include "game/core/time/frame_loop_hooks.h"

#include <algorithm>

#include "object/error.h"
#include "object/everybody.h"
#include "object/log.h"

namespace FrameLoopHooks {
namespace {
struct Hook {
  Handler<> Call;
  const std::type_info* OwnerType;
  std::type_index Phase;

  Hook(std::type_index phase, Handler<> call) : Call(std::move(call)), OwnerType(&typeid(Object)), Phase(phase) {
    if (const Object* owner = Call.Owner().Get()) OwnerType = &typeid(*owner);
  }

  void operator()() const {
    if (Call) return Call();
    Log::Warning(TypeText(*OwnerType) + " has been destroyed, and its entry in the frame loop ends.");
    // This clears out all hooks of the phase whose owner is gone, so the others go without a
    // warning of their own. Entries that hold something else than a Hook stay.
    std::erase_if(FrameLoop::Find(Phase)->Entries, [](const LoopEntry& entry) {
      const Hook* hook = entry.Run.target<Hook>();
      return hook && !hook->Call;
    });
  }
};
}  // namespace

Handler<> Owned(void (*update)()) { return {&Everybody(), update}; }

void Insert(std::type_index phase, std::type_index type, int index, Handler<> update) {
  if (index < 0) throw RangeError("index");
  LoopPhase* found = FrameLoop::Find(phase);
  if (!found) return;
  // An index equal to the size is allowed and appends: with 3 entries, 0 to 3 are valid.
  if (size_t(index) > found->Entries.size()) throw RangeError("index");
  found->Entries.insert(found->Entries.begin() + index, {type, Hook(phase, std::move(update))});
}

void Add(std::type_index phase, std::type_index type, Handler<> update) {
  if (LoopPhase* found = FrameLoop::Find(phase)) found->Entries.push_back({type, Hook(phase, std::move(update))});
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
