/*
 * Copies a tree in passes: Pair enters the objects in a hash table by source id, Fields copies
 * values while Renew looks up twins there, and Finish runs the waiting AfterLoad hooks. Pairing
 * comes first, since an unpaired target counts as outside the tree. The tables pass from one copy
 * to the next through spare memory of the thread.
 */
#include "object/field_copy.h"

#include <algorithm>
#include <utility>

#include "object/type_info.h"

thread_local FieldCopy::Memory FieldCopy::s_spare;

// Taking the spare leaves an empty one, so a second FieldCopy alive on this thread gets its own
// tables. The masks below need a power of two, hence 256.
FieldCopy::FieldCopy() : _memory(std::exchange(s_spare, {})) {
  if (_memory.Places.empty()) _memory.Places.resize(256);
}

FieldCopy::~FieldCopy() {
  _memory.Pairs.clear();
  _memory.Filled.clear();
  std::fill(_memory.Places.begin(), _memory.Places.end(), 0);
  s_spare = std::move(_memory);
}

void FieldCopy::Pair(const Object& source, Object& twin) {
  std::vector<Twins>& pairs = _memory.Pairs;
  pairs.push_back({source.InstanceId(), &source, &twin});
  // With 256 places the 128th pair still fits; the 129th doubles them to 512 and enters all pairs
  // anew.
  if (2 * pairs.size() <= _memory.Places.size()) return Enter(source.InstanceId(), pairs.size());
  _memory.Places.assign(2 * _memory.Places.size(), 0);
  for (size_t i = 0; i < pairs.size(); ++i) Enter(pairs[i].Id, i + 1);
}

void FieldCopy::Enter(int32_t id, size_t pair) {
  std::vector<uint32_t>& places = _memory.Places;
  size_t place = uint32_t(id) & (places.size() - 1);  // objects made together have ids side by side
  while (places[place] != 0) place = (place + 1) & (places.size() - 1);
  places[place] = uint32_t(pair);
}

const FieldCopy::Twins* FieldCopy::Find(int32_t id) const {
  const std::vector<uint32_t>& places = _memory.Places;
  for (size_t place = uint32_t(id) & (places.size() - 1); places[place] != 0;
       place = (place + 1) & (places.size() - 1)) {
    const Twins& pair = _memory.Pairs[places[place] - 1];
    if (pair.Id == id) return &pair;
  }
  return nullptr;
}

void FieldCopy::Fields(const Object& source, Object& twin) {
  Fields(Types::Of(source), dynamic_cast<const void*>(&source), dynamic_cast<void*>(&twin));
}

void FieldCopy::Fields(const TypeInfo& type, const void* source, void* twin) {
  if (type.HasHooks()) {
    type.BeforeStore(const_cast<void*>(source));
    _memory.Filled.push_back({&type, twin});
  }
  type.CopyFields(twin, source, *this);
}

void FieldCopy::Finish() {
  for (const Unfinished& filled : _memory.Filled) filled.Type->AfterLoad(filled.Copy);
}
