#pragma once
// Work at a chosen place of each frame, without a scene object.
//
//   FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(CullingProbe), this, &CullingProbe::Run);   // after components
//   FrameLoopHooks::RemoveSubsystem<Phases::Update>(typeid(CullingProbe));
//
// An entry stays until it is removed, across scene loads. Two may bear the same identity; the first is removed first.
// One whose owner is gone is never called: it ends, and the log names the owner's type. A plain function needs none.
#include <typeindex>

#include "loop/frame_loop.h"
#include "object/event.h"

namespace FrameLoopHooks {
Handler<> Owned(void (*update)());
void Insert(std::type_index phase, std::type_index type, int index, Handler<> update);
void Add(std::type_index phase, std::type_index type, Handler<> update);
void Remove(std::type_index phase, std::type_index type);
int GetSubsystemIndex(const LoopPhase& phase, std::type_index type);  // -1 if there is none

template <class Phase, class O, class F>
void AddSubsystem(std::type_index type, O* owner, F function) {
  Add(typeid(Phase), type, Handler<>(owner, std::move(function)));
}
template <class Phase>
void AddSubsystem(std::type_index type, void (*update)()) {
  Add(typeid(Phase), type, Owned(update));
}
// A place outside of the list is a RangeError.
template <class Phase, class O, class F>
void InsertSubsystem(std::type_index type, int index, O* owner, F function) {
  Insert(typeid(Phase), type, index, Handler<>(owner, std::move(function)));
}
template <class Phase>
void InsertSubsystem(std::type_index type, int index, void (*update)()) {
  Insert(typeid(Phase), type, index, Owned(update));
}
template <class Phase>
void RemoveSubsystem(std::type_index type) {
  Remove(typeid(Phase), type);
}
}  // namespace FrameLoopHooks
