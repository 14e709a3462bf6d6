#pragma once
// What is asked of a record and of those of all things on it.
#include "game/scene/proxies/object_proxy_data.h"
#include "scene/pose.h"

namespace RecordTree {
bool IsDirty(const ObjectProxyData& data);
void MarkClean(ObjectProxyData& data);
size_t CountBelow(const ObjectProxyData& data);
// Records hold places in the world: those of things that are not there move with what they stand on.
void Carry(ObjectProxyData& data, const Pose& from, const Pose& to);
// A size, place or turn that cannot be would hide a thing, and all on it, for ever. Whether there was one.
bool Heal(ObjectProxyData& data);
}  // namespace RecordTree
