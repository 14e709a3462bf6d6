#pragma once
// Value: data whose shape is only known at run time, as JSON and saved records hold it.
//
//   Value settings = ParseJson(text);
//   if (const ValueMap* map = settings.Get<ValueMap>())
//     if (const Value* volume = map->Find("Volume"))
//       if (const double* number = volume->Get<double>()) ...
//
// Every integer width is a kind of its own, because saved records tell them apart.
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "object/bytes.h"
#include "object/date_time.h"

class Value;
using ValueList = std::vector<Value>;

// Keeps the order of insertion; setting an old key keeps its place.
class ValueMap {
 public:
  using Entry = std::pair<Value, Value>;  // key, value

  ValueMap();
  ValueMap(std::initializer_list<Entry> entries);
  ValueMap(const ValueMap& other);
  ValueMap(ValueMap&& other) noexcept;
  ValueMap& operator=(ValueMap other) noexcept;
  ~ValueMap();

  const Value* Find(std::string_view key) const;  // null if absent
  Value* Find(std::string_view key);
  void Set(Value key, Value value);
  bool Remove(std::string_view key);
  void Reserve(size_t count);

  size_t size() const;
  bool empty() const { return size() == 0; }
  const Entry* begin() const;
  const Entry* end() const;

  friend bool operator==(const ValueMap& a, const ValueMap& b);  // order counts

 private:
  class Index;  // made once a map is too long to be searched from end to end
  size_t Place(const Value& key) const;

  std::vector<Entry> _entries;
  std::unique_ptr<Index> _index;
};

class Value {
  using Storage = std::variant<std::monostate, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t,
                               uint64_t, float, double, std::string, Bytes, DateTime, ValueList, ValueMap>;

  template <class T, class>
  struct Holds;
  template <class T, class... Kinds>
  struct Holds<T, std::variant<Kinds...>> : std::bool_constant<(std::is_same_v<T, Kinds> || ...)> {};

 public:
  template <class T>
  static constexpr bool IsKind = Holds<T, Storage>::value && !std::is_same_v<T, std::monostate>;

  Value() noexcept;  // none
  template <class T>
  Value(T value) requires IsKind<T>;
  Value(std::string_view text);
  Value(const char* text) : Value(std::string_view(text)) {}
  // Compiled once, because the code for 17 kinds takes long.
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  bool IsNone() const { return _held.index() == 0; }

  // Null unless it holds exactly a T.
  template <class T>
  requires IsKind<T> T* Get() { return std::get_if<T>(&_held); }
  template <class T>
  requires IsKind<T>
  const T* Get() const { return std::get_if<T>(&_held); }

  // Calls `visitor` with what it holds (std::monostate for none).
  template <class V>
  decltype(auto) Visit(V&& visitor) const {
    return std::visit(std::forward<V>(visitor), _held);
  }

  friend bool operator==(const Value& a, const Value& b);  // 1 and 1.0 differ

 private:
  Storage _held;
};
