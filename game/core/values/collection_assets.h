#pragma once
// Assets that hold a list, a set or a dictionary. Each kind of content has its own class, which only needs a
// description; some changes are refused while the asset is read-only.
//
//   class NameList : public ListAsset<std::string> { DESCRIBED; };
//   TYPE(NameList, "Vantor.VIX.NameList") { NameList::Describe(type); }        // "Items": ["Ann", "Bob"]
#include <algorithm>
#include <functional>
#include <map>
#include <span>
#include <vector>

#include "assets/asset.h"
#include "object/error.h"

class CollectionAsset : public Asset {
 public:
  bool IsReadOnly() const { return _isReadOnly; }

 protected:
  void CheckWritable() const {
    if (_isReadOnly) throw NotSupportedError("The collection is read-only");
  }
  bool _isReadOnly = false;
};

template <class T>
class ListAsset : public CollectionAsset {
 public:
  const std::vector<T>& Items() const { return _items; }
  const T& Get(int index) const { return _items[Place(index)]; }
  void Set(int index, T item) { _items[Place(index)] = std::move(item); }  // also when read-only, as Clear
  void Clear() { _items.clear(); }

  void Add(T item) { Insert(int(_items.size()), std::move(item)); }
  void Insert(int index, T item) {
    if (index != int(_items.size())) Place(index);
    CheckWritable();
    _items.insert(_items.begin() + index, std::move(item));
  }
  void RemoveAt(int index) {
    const size_t place = Place(index);
    CheckWritable();
    _items.erase(_items.begin() + ptrdiff_t(place));
  }
  bool Remove(const T& item) {
    CheckWritable();
    const auto found = std::ranges::find(_items, item);
    if (found == _items.end()) return false;
    _items.erase(found);
    return true;
  }

  template <class Description>
  static void Describe(Description& type) {
    type.template Base<Asset>();
    type.Field("Items", &ListAsset::_items);
    type.Field("IsReadOnly", &ListAsset::_isReadOnly);
  }

 private:
  size_t Place(int index) const {
    if (index < 0 || index >= int(_items.size())) throw RangeError("index");
    return size_t(index);
  }
  std::vector<T> _items;
};

// Each item once, in the order of adding. `Equal` says which ones count as the same; they are compared one by one.
template <class T, class Equal = std::equal_to<T>>
class SetAsset : public CollectionAsset {
 public:
  const std::vector<T>& Items() const { return _items; }
  int Count() const { return int(_items.size()); }
  bool Contains(const T& item) const { return Holds(_items, item); }

  // Also when read-only. False if it is there already.
  bool Add(T item) {
    if constexpr (requires { item.Get(); })
      if (!item) throw NullArgumentError("item");
    if (Contains(item)) return false;
    _items.push_back(std::move(item));
    return true;
  }
  // As a collection does: refused when read-only.
  void AddItem(T item) {
    CheckWritable();
    Add(std::move(item));
  }
  bool Remove(const T& item) {
    CheckWritable();
    return std::erase_if(_items, [&](const T& held) { return Equal()(held, item); }) > 0;
  }
  void Clear() {
    CheckWritable();
    _items.clear();
  }

  // Also when read-only.
  void UnionWith(std::span<const T> other) {
    for (const T& item : other) Add(item);
  }
  void IntersectWith(std::span<const T> other) {
    std::erase_if(_items, [&](const T& item) { return !Holds(other, item); });
  }
  void ExceptWith(std::span<const T> other) {
    std::erase_if(_items, [&](const T& item) { return Holds(other, item); });
  }
  void SymmetricExceptWith(std::span<const T> other) {  // what only one of them has
    const std::vector<T> before = _items;
    ExceptWith(other);
    for (const T& item : other)
      if (!Holds(before, item)) Add(item);
  }

  bool IsSubsetOf(std::span<const T> other) const {
    return std::ranges::all_of(_items, [&](const T& item) { return Holds(other, item); });
  }
  bool IsSupersetOf(std::span<const T> other) const {
    return std::ranges::all_of(other, [&](const T& item) { return Contains(item); });
  }
  bool IsProperSubsetOf(std::span<const T> other) const { return IsSubsetOf(other) && !IsSupersetOf(other); }
  bool IsProperSupersetOf(std::span<const T> other) const { return IsSupersetOf(other) && !IsSubsetOf(other); }
  bool Overlaps(std::span<const T> other) const {
    return std::ranges::any_of(other, [&](const T& item) { return Contains(item); });
  }
  bool SetEquals(std::span<const T> other) const { return IsSubsetOf(other) && IsSupersetOf(other); }

  template <class Description>
  static void Describe(Description& type) {
    type.template Base<Asset>();
    type.Field("Items", &SetAsset::Items, &SetAsset::SetItems);
    type.Field("IsReadOnly", &SetAsset::_isReadOnly);
  }

 private:
  static bool Holds(std::span<const T> items, const T& item) {
    return std::ranges::any_of(items, [&](const T& held) { return Equal()(held, item); });
  }
  void SetItems(std::vector<T> items) {
    _items.clear();
    for (T& item : items)
      if (!Contains(item)) _items.push_back(std::move(item));
  }
  std::vector<T> _items;
};

// `Less` says which keys count as the same: neither of them comes before the other.
template <class TKey, class TValue, class Less = std::less<TKey>>
class DictionaryAsset : public CollectionAsset {
 public:
  const std::map<TKey, TValue, Less>& Items() const { return _data; }
  bool ContainsKey(const TKey& key) const { return _data.contains(key); }
  const TValue& Get(const TKey& key) const {
    const auto found = _data.find(key);
    return found == _data.end() ? throw KeyNotFoundError("key") : found->second;
  }
  void Set(TKey key, TValue value) {
    CheckWritable();
    _data.insert_or_assign(std::move(key), std::move(value));
  }
  void Add(TKey key, TValue value) {
    if (_data.contains(key)) throw ArgumentError("key");
    Set(std::move(key), std::move(value));
  }
  bool Remove(const TKey& key) {
    CheckWritable();
    return _data.erase(key) > 0;
  }
  void Clear() { _data.clear(); }  // also when read-only

  template <class Description>
  static void Describe(Description& type) {
    type.template Base<Asset>();
    type.Field("Items", &DictionaryAsset::_data);
    type.Field("IsReadOnly", &DictionaryAsset::_isReadOnly);
  }

 private:
  std::map<TKey, TValue, Less> _data;
};
