#pragma once
// From loosely typed tables and lists to typed ones, and several tables in one.
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/format.h"
#include "object/error.h"
#include "object/value.h"

template <class Map>
requires requires { typename Map::mapped_type; }
typename Map::mapped_type GetValue(const Map& self, const typename Map::key_type& key,
                                   typename Map::mapped_type defaultValue = {}) {
  const auto found = self.find(key);
  return found == self.end() ? std::move(defaultValue) : found->second;
}

// Copies all entries. A key that stands there already takes the new value, or is an error: then those before it are in.
template <class Map>
void AddRange(Map& self, const Map& values, bool overwrite = false) {
  for (const auto& [key, value] : values) {
    if (overwrite) {
      self.insert_or_assign(key, value);
    } else if (!self.try_emplace(key, value).second) {
      throw ArgumentError("values", "An item with the same key has already been added: " + detail::FormatValue(key));
    }
  }
}

// Each element is exactly a T, or none; anything else is an InvalidCastError.
template <class T>
std::vector<T> ToList(const ValueList& self) {
  std::vector<T> list;
  list.reserve(self.size());
  for (const Value& value : self) {
    const T* held = value.Get<T>();
    if (!held && !value.IsNone()) throw InvalidCastError("An element of the list has another type");
    list.push_back(held ? *held : T());
  }
  return list;
}

// The same for the list under a key; none where there is no list.
template <class T>
std::optional<std::vector<T>> GetArray(const ValueMap& self, std::string_view key) {
  const Value* value = self.Find(key);
  const ValueList* list = value ? value->Get<ValueList>() : nullptr;
  return list ? std::optional(ToList<T>(*list)) : std::nullopt;
}

// std::map<std::string, V> of a table with texts as keys; `convert` makes a V of each Value.
template <class Convert>
auto ToDictionary(const ValueMap& self, Convert convert) {
  std::map<std::string, std::decay_t<decltype(convert(Value()))>> map;
  for (const ValueMap::Entry& entry : self) {
    const std::string* text = entry.first.Get<std::string>();
    if (!text) throw InvalidCastError("A key of the table is no text");
    map.emplace(*text, convert(entry.second));
  }
  return map;
}
