#pragma once
// How each kind of value inside a record is written and read: Pack(out, value) and Unpack(in, value). For records the
// formatter generator writes both.
//
// "None" is nil, and only std::optional holds it; so an empty list and none come back as they were. Inside collections
// there is none: nil reads as an empty text or collection there, and as a record with its constructor's values.
#include <concepts>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "assets/asset.h"
#include "assets/asset_ref.h"
#include "data/message_pack.h"
#include "game/serialization/formatter.h"
#include "game/serialization/text_map.h"
#include "object/error.h"
#include "object/guid.h"
#include "object/maths.h"

struct Curve;
struct Gradient;

inline void Pack(PackWriter& out, bool value) { out.Bool(value); }
template <class T>
concept Whole = std::integral<T> && !std::is_same_v<T, bool>;
template <Whole T>
void Pack(PackWriter& out, T value) {
  std::in_range<int64_t>(value) ? out.Int(int64_t(value)) : out.Untyped(uint64_t(value));
}
inline void Pack(PackWriter& out, double value) { out.Double(value); }
inline void Pack(PackWriter& out, const Bytes& value) { out.Binary(value); }
inline void Pack(PackWriter& out, float value) { out.Float(value); }
inline void Pack(PackWriter& out, const std::string& value) { out.Text(value); }
inline void Pack(PackWriter& out, DateTime value) { out.Time(value); }
inline void Pack(PackWriter& out, const Guid& value) { out.Binary(value.Bytes()); }
inline void Pack(PackWriter& out, const Value& value) { out.Untyped(value); }
void Pack(PackWriter& out, const ValueMap& value);
void Pack(PackWriter& out, Vec2 value);
void Pack(PackWriter& out, Int2 value);
void Pack(PackWriter& out, Vec3 value);
void Pack(PackWriter& out, Vec4 value);
void Pack(PackWriter& out, Quat value);
void Pack(PackWriter& out, const Color& value);
void Pack(PackWriter& out, const Rect& value);
void Pack(PackWriter& out, const Curve& value);
void Pack(PackWriter& out, const Gradient& value);
void Pack(PackWriter& out, const Bounds& value);
void Pack(PackWriter& out, const AssetRef<>& value);

inline void Unpack(PackReader& in, bool& value) { value = in.Bool(); }
template <Whole T>
void Unpack(PackReader& in, T& value) {
  if constexpr (std::is_same_v<T, uint64_t>) {
    value = in.UnsignedLong();
  } else {
    const int64_t read = in.Long();
    if (!std::in_range<T>(read)) throw FormatError("The number is too large");
    value = T(read);
  }
}
inline void Unpack(PackReader& in, double& value) { value = in.Double(); }
void Unpack(PackReader& in, Bytes& value);
inline void Unpack(PackReader& in, float& value) { value = in.Float(); }
inline void Unpack(PackReader& in, std::string& value) { value = in.TryNil() ? std::string_view() : in.Text(); }
inline void Unpack(PackReader& in, DateTime& value) { value = in.Time(); }
inline void Unpack(PackReader& in, Value& value) { value = in.Untyped(); }
void Unpack(PackReader& in, Guid& value);
void Unpack(PackReader& in, ValueMap& value);
void Unpack(PackReader& in, Vec2& value);
void Unpack(PackReader& in, Int2& value);
void Unpack(PackReader& in, Vec3& value);
void Unpack(PackReader& in, Vec4& value);
void Unpack(PackReader& in, Quat& value);
void Unpack(PackReader& in, Color& value);
void Unpack(PackReader& in, Rect& value);
void Unpack(PackReader& in, Curve& value);
void Unpack(PackReader& in, Gradient& value);
void Unpack(PackReader& in, Bounds& value);
void Unpack(PackReader& in, AssetRef<>& value);

[[noreturn]] void FailOnNil();  // where a value can't be none
void CheckCount(const PackReader& in, size_t count, size_t size);

template <class T>
void Pack(PackWriter& out, const std::vector<T>& list) {
  out.Array(uint32_t(list.size()));
  for (const T& element : list) Pack(out, element);
}
template <class T>
void Pack(PackWriter& out, const TextMap<T>& map) {
  out.Map(uint32_t(map.size()));
  for (const auto& [key, value] : map) out.Text(key), Pack(out, value);
}
template <class T>
void Pack(PackWriter& out, const std::optional<T>& value) {
  value ? Pack(out, *value) : out.Nil();
}

template <class T>
void Unpack(PackReader& in, std::vector<T>& list) {
  list.clear();
  if (in.TryNil()) return;
  const uint32_t count = in.Array();
  CheckCount(in, count, sizeof(T));
  list.resize(count);
  for (T& element : list) Unpack(in, element);
  in.Leave();
}
template <class T>
void Unpack(PackReader& in, TextMap<T>& map) {
  map.Clear();
  if (in.TryNil()) return;
  for (uint32_t left = in.Map(); left; --left) {
    const std::string_view key = in.Text();
    Unpack(in, map.Set(key, T()));
  }
  in.Leave();
}
template <class T>
void Unpack(PackReader& in, std::optional<T>& value) {
  if (in.TryNil()) return value.reset();
  Unpack(in, value.emplace());
}

// For the setter of a property.
template <class T>
T Unpacked(PackReader& in) {
  T value{};
  Unpack(in, value);
  return value;
}

// A record that has one of these functions is told.
template <class T>
void BeforeSerialize(const T& record) {
  if constexpr (requires(T & changeable) { changeable.OnBeforeSerialize(); }) record.OnBeforeSerialize();
}
template <class T>
void AfterDeserialize(T& record) {
  if constexpr (requires { record.OnAfterDeserialize(); }) record.OnAfterDeserialize();
}

// Goes through the entries of a record's map. Ends in front of the reader's Leave.
class RecordEntries {
 public:
  RecordEntries(PackReader& in, std::span<const std::string_view> keys) : _in(in), _keys(keys), _left(in.Map()) {}

  // The entry's place among the keys; -1 for one that is to be skipped. False: there are no more.
  bool Next(int& key) {
    if (_left == 0) return false;
    --_left;
    key = Find(_in.Text());
    return true;
  }

 private:
  int Find(std::string_view name) {
    // Our own files have all keys in order.
    if (_next < _keys.size() && _keys[_next] == name) return int(_next++);
    return Search(name);
  }
  int Search(std::string_view name);

  PackReader& _in;
  std::span<const std::string_view> _keys;
  uint32_t _left;
  size_t _next = 0;
};

template <class T, bool MayBeNone = true>
struct FormatterOf : IFormatter {
  void Write(PackWriter& out, const void* value) const override {
    value ? Pack(out, *static_cast<const T*>(value)) : out.Nil();
  }
  bool Read(PackReader& in, void* value) const override {
    if (MayBeNone && in.TryNil()) return false;
    Unpack(in, *static_cast<T*>(value));
    return true;
  }
};

// Whether a class that was written by hand has a member as the schema says. It may leave out "none".
template <class T>
struct PackedAs {
  using Type = T;
};
template <class T>
struct PackedAs<std::optional<T>> {
  using Type = T;
};
template <class T, class Wanted>
constexpr bool IsPackedLike =
    std::is_same_v<typename PackedAs<std::remove_cvref_t<T>>::Type, typename PackedAs<Wanted>::Type>;
