/*
 * Drops entries from both stores, so no value or reference outlives its key.
 */
#include "game/core/services/generic_data.h"

void IGenericData::Remove(std::string_view key) {
  RemoveValue(key);
  if (const auto object = _objects.find(key); object != _objects.end()) _objects.erase(object);
}

void GenericData::Dispose() {
  _data = {};
  _objects.clear();
}
