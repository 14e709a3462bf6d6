#pragma once
// Work at a chosen place of each frame, without a scene object.
//
//   FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(CullingProbe), &CullingProbe::Run);   // after components
//   FrameLoopHooks::RemoveSubsystem<Phases::Update>(typeid(CullingProbe));
//
// An entry stays until it is removed, across scene loads. Two may bear the same identity; the first is removed first.
#include <functional>
#include <typeindex>

#include "loop/frame_loop.h"

namespace FrameLoopHooks {
void Insert(std::type_index phase, std::type_index type, int index, std::function<void()> update);
void Add(std::type_index phase, std::type_index type, std::function<void()> update);
void Remove(std::type_index phase, std::type_index type);
int GetSubsystemIndex(const LoopPhase& phase, std::type_index type);  // -1 if there is none

template <class Phase>
void AddSubsystem(std::type_index type, std::function<void()> update) {
  Add(typeid(Phase), type, std::move(update));
}
// A place outside of the list is a RangeError.
template <class Phase>
void InsertSubsystem(std::type_index type, int index, std::function<void()> update) {
  Insert(typeid(Phase), type, index, std::move(update));
}
template <class Phase>
void RemoveSubsystem(std::type_index type) {
  Remove(typeid(Phase), type);
}
}  // namespace FrameLoopHooks
