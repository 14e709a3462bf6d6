#pragma once
// GenericKeyedCollection: a list in the order of adding, whose items are also found by a key that they bear themselves.
//
//   GenericKeyedCollection<std::string, Handle<ItemSet>> sets([](const Handle<ItemSet>& set) { return set->Name(); });
//   sets.Add(hats);
//   if (const Handle<ItemSet>* found = sets.Find("Hats")) ...
//
// Keys must not change while an item is in the list.
#include <functional>
#include <unordered_map>
#include <vector>

#include "object/error.h"

template <class TKey, class TItem, class Hash = std::hash<TKey>, class Equal = std::equal_to<TKey>>
class GenericKeyedCollection {
 public:
  using KeyFunction = std::function<TKey(const TItem&)>;
  explicit GenericKeyedCollection(KeyFunction keyFunction) : _keyFunction(std::move(keyFunction)) {
    if (!_keyFunction) throw NullArgumentError("keyFunction");
  }

  TKey GetKeyForItem(const TItem& item) const {
    if constexpr (requires { item == nullptr; }) {
      if (item == nullptr) throw NullArgumentError("item");
    }
    return _keyFunction(item);
  }

  void Add(TItem item) {
    if (!_places.try_emplace(GetKeyForItem(item), _items.size()).second)
      throw ArgumentError("item", "An item with the same key has already been added");
    _items.push_back(std::move(item));
  }
  bool RemoveKey(const TKey& key) {
    const auto found = _places.find(key);
    if (found == _places.end()) return false;
    const size_t place = found->second;
    _places.erase(found);
    _items.erase(_items.begin() + ptrdiff_t(place));
    for (auto& [other, index] : _places) index -= index > place;
    return true;
  }
  bool Remove(const TItem& item) { return RemoveKey(GetKeyForItem(item)); }
  void Clear() {
    _places.clear();
    _items.clear();
  }

  const TItem* Find(const TKey& key) const {  // null: none has that key
    const auto found = _places.find(key);
    return found == _places.end() ? nullptr : &_items[found->second];
  }
  bool Contains(const TKey& key) const { return _places.contains(key); }
  const TItem& Get(const TKey& key) const {
    const TItem* found = Find(key);
    return found ? *found : throw KeyNotFoundError("No item has that key");
  }
  const TItem& operator[](size_t index) const { return _items.at(index); }

  const std::vector<TItem>& Items() const { return _items; }
  size_t size() const { return _items.size(); }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

 private:
  KeyFunction _keyFunction;
  std::vector<TItem> _items;
  std::unordered_map<TKey, size_t, Hash, Equal> _places;
};
