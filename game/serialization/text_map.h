#pragma once
// TextMap: a record's values by name, in the order in which they came. That order is kept in files, and has a meaning:
// the items of a pack reach the tray in it.
//
//   for (const auto& [id, count] : *pack.Items) collection.Add(id, count);
//   if (const std::string* design = piece.CustomData->Find("ClothingDesignerItemID")) ...
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "object/error.h"

template <class T>
class TextMap {
 public:
  using Entry = std::pair<std::string, T>;
  TextMap() = default;
  TextMap(std::initializer_list<Entry> entries) {
    for (const auto& [key, value] : entries) Set(key, value);
  }

  const T* Find(std::string_view key) const {  // null: not there
    const auto found = _places.find(key);
    return found == _places.end() ? nullptr : &_entries[found->second].second;
  }
  T* Find(std::string_view key) { return const_cast<T*>(std::as_const(*this).Find(key)); }
  const T& Get(std::string_view key) const {
    const T* found = Find(key);
    return found ? *found : throw KeyNotFoundError("There is no \"" + std::string(key) + "\"");
  }

  T& Set(std::string_view key, T value) {  // an old key keeps its place
    if (T* known = Find(key)) return *known = std::move(value);
    _places.emplace(key, _entries.size());
    return _entries.emplace_back(key, std::move(value)).second;
  }
  bool Remove(std::string_view key) {
    const auto found = _places.find(key);
    if (found == _places.end()) return false;
    const size_t place = found->second;
    _places.erase(found);
    _entries.erase(_entries.begin() + ptrdiff_t(place));
    for (auto& [other, index] : _places) index -= index > place;
    return true;
  }
  void Clear() { *this = {}; }

  size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  friend bool operator==(const TextMap& a, const TextMap& b) { return a._entries == b._entries; }

 private:
  std::vector<Entry> _entries;
  std::map<std::string, size_t, std::less<>> _places;
};
