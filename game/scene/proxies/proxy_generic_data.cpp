/*
 * Changes a prop's values, creating the bag when there is none, and sets IsDirty just when a value
 * is new, different or really removed.
 */
#include "game/scene/proxies/proxy_generic_data.h"

void ProxyGenericData::SetValue(std::string_view key, Value value) {
  const Value* known = FindValue(key);
  if (known && *known == value) return;
  IsDirty = true;
  if (!Data) Data.emplace();
  Data->Set(key, std::move(value));
}

void ProxyGenericData::RemoveValue(std::string_view key) {
  if (Data && Data->Remove(key)) IsDirty = true;
}
