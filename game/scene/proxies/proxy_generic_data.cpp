#include "game/scene/proxies/proxy_generic_data.h"

bool ProxyGenericData::HasKey(std::string_view key) const { return FindValue(key) || _objects.contains(key); }

void ProxyGenericData::SetValue(std::string_view key, Value value) {
  if (const auto object = _objects.find(key); object != _objects.end()) _objects.erase(object);
  const Value* known = FindValue(key);
  if (known && *known == value) return;
  IsDirty = true;
  if (!Data) Data.emplace();
  Data->Set(key, std::move(value));
}

Ref<Object> ProxyGenericData::FindObject(std::string_view key) const {
  const auto found = _objects.find(key);
  return found == _objects.end() ? Ref<Object>() : found->second;
}

void ProxyGenericData::SetObject(std::string_view key, Ref<Object> object) {
  if (Data && Data->Remove(key)) IsDirty = true;
  _objects.insert_or_assign(std::string(key), object);
}
