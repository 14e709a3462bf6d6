#include "game/core/services/generic_data.h"

void GenericData::Dispose() {
  _data = {};
  _objects.clear();
}

void GenericData::SetValue(std::string_view key, Value value) {
  if (const auto object = _objects.find(key); object != _objects.end()) _objects.erase(object);
  _data.Set(key, std::move(value));
}

Ref<Object> GenericData::FindObject(std::string_view key) const {
  const auto found = _objects.find(key);
  return found == _objects.end() ? Ref<Object>() : found->second;
}

void GenericData::SetObject(std::string_view key, Ref<Object> object) {
  _data.Remove(key);
  _objects.insert_or_assign(std::string(key), object);
}
