#pragma once
// Dictionaries that authored data fills, in the order of their rows.
//
//   EditableSerializableDictionary<std::string, Ref<SceneObject>> Sockets;    // type.Field("Sockets", &Doll::Sockets);
//   "Sockets": { "Head": "Neck/Head", "Hand": "Arm/Hand" }                    // or [["Head", "Neck/Head"], ...]
//   if (const Ref<SceneObject>* socket = Sockets.Find("Head")) ...
//
// They are short: looked through from end to end. For large ones the engine also fills std::map and
// std::unordered_map, and std::vector for lists.
#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "object/error.h"
#include "object/field_kinds.h"

class SceneObject;

template <class TKey, class TValue>
using SerializableKeyValuePair = std::pair<TKey, TValue>;
template <class TKey, class TValue>
using SerializableDictionary = std::map<TKey, TValue>;
template <class T>
using SerializableList = std::vector<T>;

template <class TKey, class TValue>
class EditableSerializableDictionary {
 public:
  using Row = SerializableKeyValuePair<TKey, TValue>;
  EditableSerializableDictionary() = default;
  EditableSerializableDictionary(std::initializer_list<Row> rows) {
    for (const Row& row : rows) Add(row.first, row.second);
  }

  template <class Key>
  const TValue* Find(const Key& key) const {  // null: not there
    const auto found = std::ranges::find(_rows, key, &Row::first);
    return found == _rows.end() ? nullptr : &found->second;
  }
  template <class Key>
  TValue* Find(const Key& key) {
    return const_cast<TValue*>(std::as_const(*this).Find(key));
  }
  template <class Key>
  bool ContainsKey(const Key& key) const {
    return Find(key) != nullptr;
  }
  template <class Key>
  const TValue& Get(const Key& key) const {
    const TValue* found = Find(key);
    return found ? *found : throw KeyNotFoundError("The key is not in the dictionary");
  }

  TValue& Add(TKey key, TValue value) {  // the key must be new
    if (ContainsKey(key)) throw ArgumentError("key", "An item with the same key has already been added");
    return _rows.emplace_back(std::move(key), std::move(value)).second;
  }
  void Set(TKey key, TValue value) {
    if (TValue* known = Find(key)) {
      *known = std::move(value);
    } else {
      _rows.emplace_back(std::move(key), std::move(value));
    }
  }
  template <class Key>
  bool Remove(const Key& key) {
    return std::erase_if(_rows, [&](const Row& row) { return row.first == key; }) > 0;
  }
  void Clear() { _rows.clear(); }

  const std::vector<Row>& Rows() const { return _rows; }
  size_t size() const { return _rows.size(); }
  auto begin() { return _rows.begin(); }
  auto end() { return _rows.end(); }
  auto begin() const { return _rows.begin(); }
  auto end() const { return _rows.end(); }

  // The place of a row that comes from data; null when its key is taken, and the row is left out.
  TValue* AddRow(const TKey& key) { return ContainsKey(key) ? nullptr : &Add(key, TValue()); }

 private:
  std::vector<Row> _rows;
};

// Loses no row: one without a key of its own gets its number behind it.
template <class TValue>
class StringDictionary : public EditableSerializableDictionary<std::string, TValue> {
 public:
  using EditableSerializableDictionary<std::string, TValue>::EditableSerializableDictionary;
  TValue* AddRow(std::string key) {
    const std::string number = std::to_string(this->size());
    while (key.empty() || this->ContainsKey(key)) key += number;
    return &this->Add(std::move(key), TValue());
  }
};
using StringSceneObjectDictionary = StringDictionary<Ref<SceneObject>>;
using StringColorDictionary = StringDictionary<Color>;

namespace detail {
template <class M, class K, class V>
class EditableDictionaryOf final : public KindBase<M, DictionaryKind> {
 public:
  const FieldKind& Key() const override { return KindOf<K>(); }
  const FieldKind& Entry() const override { return KindOf<V>(); }
  void Clear(void* value) const override { this->Typed(value).Clear(); }
  void* Add(void* value, const void* key) const override {
    return this->Typed(value).AddRow(*static_cast<const K*>(key));
  }
  void ForEach(void* value, const DictionaryKind::EntryVisitor& visit) const override {
    for (auto& [key, entry] : this->Typed(value)) visit(&key, &entry);
  }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    this->Typed(to).Clear();
    for (const auto& [key, entry] : this->Typed(from)) {
      K newKey{};
      Key().Copy(&newKey, &key, copy);
      Entry().Copy(&this->Typed(to).Add(std::move(newKey), V()), &entry, copy);
    }
  }
};
}  // namespace detail

template <class K, class V>
struct KindFor<EditableSerializableDictionary<K, V>> {
  using Type = detail::EditableDictionaryOf<EditableSerializableDictionary<K, V>, K, V>;
};
template <class V>
struct KindFor<StringDictionary<V>> {
  using Type = detail::EditableDictionaryOf<StringDictionary<V>, std::string, V>;
};
