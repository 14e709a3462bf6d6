#include "object/value.h"

#include <algorithm>
#include <functional>

namespace {
// Below this a search from end to end is faster than hashing.
constexpr size_t IndexFrom = 12;

uint32_t KeyHash(const Value& key) {
  return key.Visit([]<class T>(const T& held) -> uint32_t {
    if constexpr (std::is_same_v<T, std::string>) {
      return uint32_t(std::hash<std::string_view>()(held));
    } else if constexpr (std::is_arithmetic_v<T>) {
      return uint32_t(std::hash<T>()(held) * 0x9E3779B97F4A7C15u >> 32);
    } else if constexpr (std::is_same_v<T, Bytes>) {
      return uint32_t(std::hash<std::string_view>()(AsText(held)));
    } else if constexpr (std::is_same_v<T, DateTime>) {
      return uint32_t(std::hash<int64_t>()(held.Ticks) * 0x9E3779B97F4A7C15u >> 32);
    } else if constexpr (std::is_same_v<T, ValueList>) {
      uint32_t hash = 1;
      for (const Value& value : held) hash = hash * 31 + KeyHash(value);
      return hash;
    } else if constexpr (std::is_same_v<T, ValueMap>) {
      uint32_t hash = 2;
      for (const auto& [name, value] : held) hash = hash * 31 + KeyHash(name) * 7 + KeyHash(value);
      return hash;
    } else {
      return 0;
    }
  });
}
}  // namespace

// Open addressing; a slot holds the entry's number + 1.
class ValueMap::Index {
 public:
  explicit Index(const std::vector<Entry>& entries) { Rebuild(entries); }

  template <class Same>
  size_t Find(uint32_t hash, Same same) const {
    for (size_t slot = hash & _mask;; slot = (slot + 1) & _mask) {
      if (!_slots[slot]) return size_t(-1);
      if (same(_slots[slot] - 1)) return _slots[slot] - 1;
    }
  }
  void Added(const std::vector<Entry>& entries) {
    if (entries.size() * 3 > _slots.size() * 2) {
      Rebuild(entries);
    } else {
      Put(KeyHash(entries.back().first), uint32_t(entries.size()));
    }
  }
  void Rebuild(const std::vector<Entry>& entries) {
    size_t size = 32;
    while (size * 2 < entries.size() * 4) size *= 2;
    _slots.assign(size, 0);
    _mask = size - 1;
    for (size_t i = 0; i < entries.size(); ++i) Put(KeyHash(entries[i].first), uint32_t(i + 1));
  }

 private:
  void Put(uint32_t hash, uint32_t number) {
    size_t slot = hash & _mask;
    while (_slots[slot]) slot = (slot + 1) & _mask;
    _slots[slot] = number;
  }

  std::vector<uint32_t> _slots;
  size_t _mask = 0;
};

Value::Value() noexcept = default;
template <class T>
Value::Value(T value) requires IsKind<T> : _held(std::in_place_type<T>, std::move(value)) {}
Value::Value(std::string_view text) : _held(std::in_place_type<std::string>, text) {}
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;
bool operator==(const Value& a, const Value& b) { return a._held == b._held; }

template Value::Value(bool);
template Value::Value(int8_t);
template Value::Value(uint8_t);
template Value::Value(int16_t);
template Value::Value(uint16_t);
template Value::Value(int32_t);
template Value::Value(uint32_t);
template Value::Value(int64_t);
template Value::Value(uint64_t);
template Value::Value(float);
template Value::Value(double);
template Value::Value(std::string);
template Value::Value(Bytes);
template Value::Value(DateTime);
template Value::Value(ValueList);
template Value::Value(ValueMap);

ValueMap::ValueMap() = default;
ValueMap::ValueMap(std::initializer_list<Entry> entries) {
  for (const Entry& entry : entries) Set(entry.first, entry.second);
}
ValueMap::ValueMap(const ValueMap& other)
    : _entries(other._entries), _index(other._index ? std::make_unique<Index>(*other._index) : nullptr) {}
ValueMap::ValueMap(ValueMap&& other) noexcept = default;
ValueMap& ValueMap::operator=(ValueMap other) noexcept {
  _entries.swap(other._entries);
  _index.swap(other._index);
  return *this;
}
ValueMap::~ValueMap() = default;

size_t ValueMap::size() const { return _entries.size(); }
const ValueMap::Entry* ValueMap::begin() const { return _entries.data(); }
const ValueMap::Entry* ValueMap::end() const { return _entries.data() + _entries.size(); }
void ValueMap::Reserve(size_t count) { _entries.reserve(count); }

size_t ValueMap::Place(const Value& key) const {
  const auto same = [&](size_t i) { return _entries[i].first == key; };
  if (_index) return _index->Find(KeyHash(key), same);
  for (size_t i = 0; i < _entries.size(); ++i)
    if (same(i)) return i;
  return size_t(-1);
}

const Value* ValueMap::Find(std::string_view key) const {
  const auto same = [&](size_t i) {
    const std::string* text = _entries[i].first.Get<std::string>();
    return text && *text == key;
  };
  if (_index) {
    const size_t place = _index->Find(uint32_t(std::hash<std::string_view>()(key)), same);
    return place == size_t(-1) ? nullptr : &_entries[place].second;
  }
  for (size_t i = 0; i < _entries.size(); ++i)
    if (same(i)) return &_entries[i].second;
  return nullptr;
}

Value* ValueMap::Find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

void ValueMap::Set(Value key, Value value) {
  if (const size_t place = Place(key); place != size_t(-1)) {
    _entries[place].second = std::move(value);
    return;
  }
  _entries.emplace_back(std::move(key), std::move(value));
  if (_index) {
    _index->Added(_entries);
  } else if (_entries.size() > IndexFrom) {
    _index = std::make_unique<Index>(_entries);
  }
}

bool ValueMap::Remove(std::string_view key) {
  const Value* value = Find(key);
  if (!value) return false;
  const auto entry = std::find_if(_entries.begin(), _entries.end(), [&](const Entry& e) { return &e.second == value; });
  _entries.erase(entry);
  if (_index) _index->Rebuild(_entries);
  return true;
}

bool operator==(const ValueMap& a, const ValueMap& b) { return a._entries == b._entries; }
