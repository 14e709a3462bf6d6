#pragma once
// Assets that hold a list, a set or a dictionary. Each kind of content has its own class, which only needs a
// description; some changes are refused while the asset is read-only.
//
//   class NameList : public ListAsset<std::string> { DESCRIBED; };
//   TYPE(NameList, "Vantor.VIX.NameList") { NameList::Describe(type); }        // "Items": ["Ann", "Bob"]
#include <algorithm>
#include <map>
#include <set>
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

// Its items are sorted. For unions and the like: std::ranges::set_union over Items().
template <class T>
class SetAsset : public CollectionAsset {
 public:
  const std::set<T>& Items() const { return _data; }
  bool Contains(const T& item) const { return _data.contains(item); }
  bool Add(T item) {
    CheckWritable();
    return _data.insert(std::move(item)).second;
  }
  bool Remove(const T& item) {
    CheckWritable();
    return _data.erase(item) > 0;
  }
  void Clear() {
    CheckWritable();
    _data.clear();
  }
  void Assign(std::set<T> items) { _data = std::move(items); }  // also when read-only

  template <class Description>
  static void Describe(Description& type) {
    type.template Base<Asset>();
    type.Field("Items", &SetAsset::Listed, &SetAsset::SetListed);
    type.Field("IsReadOnly", &SetAsset::_isReadOnly);
  }

 private:
  std::vector<T> Listed() const { return {_data.begin(), _data.end()}; }
  void SetListed(std::vector<T> items) { _data = {items.begin(), items.end()}; }
  std::set<T> _data;
};

template <class TKey, class TValue>
class DictionaryAsset : public CollectionAsset {
 public:
  const std::map<TKey, TValue>& Items() const { return _data; }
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
  std::map<TKey, TValue> _data;
};
