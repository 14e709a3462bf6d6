#include "object/field_copy.h"

#include <utility>

#include "object/type_info.h"

namespace {
size_t PlaceOf(int32_t id, size_t places) { return (uint32_t(id) * 2654435769u) & (places - 1); }
}  // namespace

FieldCopy::FieldCopy(size_t pairs) {
  size_t places = 16;
  while (places < 2 * pairs) places *= 2;
  _twins.resize(places);
}

void FieldCopy::Pair(const Object& source, Object& twin) {
  if (2 * (_count + 1) > _twins.size()) {
    FieldCopy larger(_twins.size());
    for (const Twins& twins : _twins)
      if (twins.Id) larger.Pair(*twins.Source, *twins.Copy);
    _twins = std::move(larger._twins);
  }
  const int32_t id = source.InstanceId();
  size_t place = PlaceOf(id, _twins.size());
  while (_twins[place].Id != 0) place = (place + 1) & (_twins.size() - 1);
  _twins[place] = {id, &source, &twin};
  ++_count;
}

const FieldCopy::Twins* FieldCopy::Find(int32_t id) const {
  for (size_t place = PlaceOf(id, _twins.size()); _twins[place].Id != 0; place = (place + 1) & (_twins.size() - 1))
    if (_twins[place].Id == id) return &_twins[place];
  return nullptr;
}

void FieldCopy::Fields(const Object& source, Object& twin) {
  Fields(Types::Of(source), dynamic_cast<const void*>(&source), dynamic_cast<void*>(&twin));
}

void FieldCopy::Fields(const TypeInfo& type, const void* source, void* twin) {
  if (type.HasHooks()) {
    type.BeforeStore(const_cast<void*>(source));
    _filled.push_back({&type, twin});
  }
  type.CopyFields(twin, source, *this);
}

void FieldCopy::Finish() {
  for (const Filled& filled : std::exchange(_filled, {})) filled.Type->AfterLoad(filled.Copy);
}
