#pragma once
// How configurations read their loosely typed values: converted where that makes sense, with a default where not.
//
//   const float delay = GetValue(table, "Delay", 2.0f);                 // 3, "3" and true are numbers too
//   const Ease ease = GetValue(table, "Ease", Ease::Linear);            // its name, or its position as a number
//
// T is bool, int32_t, float, double, std::string, ValueMap, ValueList, a described enumeration, or a list of texts,
// which leaves out what is none. A number in a text is an enumeration's value, and there may be no member of that
// value: give every switch over one a default.
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "object/type.h"
#include "object/value.h"

namespace detail {
std::optional<bool> ToBool(const Value& value);
std::optional<int32_t> ToInt(const Value& value);
std::optional<double> ToDouble(const Value& value);
std::optional<std::string> ToText(const Value& value);
std::optional<std::vector<std::string>> ToTexts(const Value& value);
std::optional<int64_t> ToMember(const Value& value, const TypeInfo& enumeration);
std::optional<int64_t> ParseMember(std::string_view text, const TypeInfo& enumeration, bool ignoreCase);

template <class E>
std::optional<E> AsEnumeration(std::optional<int64_t> number) {
  return number && std::in_range<std::underlying_type_t<E>>(*number) ? std::optional(E(*number)) : std::nullopt;
}
}  // namespace detail

// While it lives it collects the keys under which GetValue found something that is no such value.
//
//   const MisreadKeys misread;
//   LoadFromJsonFile(json);
//   for (const std::string& key : misread.Found()) ...
class MisreadKeys {
 public:
  MisreadKeys();
  MisreadKeys(const MisreadKeys&) = delete;
  ~MisreadKeys();
  const std::set<std::string, std::less<>>& Found() const { return _found; }
  static void Add(std::string_view key);  // by whoever reads in another way

 private:
  std::set<std::string, std::less<>> _found;
  MisreadKeys* const _outer;
};

// None when the value cannot be a T. What JSON says is null reads as an empty text, table or list.
template <class T>
std::optional<T> ConvertValue(const Value& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return detail::ToBool(value);
  } else if constexpr (std::is_same_v<T, int32_t>) {
    return detail::ToInt(value);
  } else if constexpr (std::is_floating_point_v<T>) {
    const std::optional<double> number = detail::ToDouble(value);
    return number ? std::optional(T(*number)) : std::nullopt;
  } else if constexpr (std::is_enum_v<T>) {
    return detail::AsEnumeration<T>(detail::ToMember(value, Types::Of<T>()));
  } else if constexpr (std::is_same_v<T, std::string>) {
    return detail::ToText(value);
  } else if constexpr (std::is_same_v<T, std::vector<std::string>>) {
    return detail::ToTexts(value);
  } else {
    static_assert(std::is_same_v<T, ValueMap> || std::is_same_v<T, ValueList>);
    if (value.IsNone()) return T();
    const T* held = value.Get<T>();
    return held ? std::optional(*held) : std::nullopt;
  }
}

// A member's name, several with commas between them, or a number, of which there may be no member.
template <class E>
requires std::is_enum_v<E> std::optional<E> TryParse(std::string_view text, bool ignoreCase = false) {
  return detail::AsEnumeration<E>(detail::ParseMember(text, Types::Of<E>(), ignoreCase));
}

template <class T>
bool TryGetValue(const ValueMap& self, std::string_view key, T& result) {
  const Value* value = self.Find(key);
  std::optional<T> converted = value ? ConvertValue<T>(*value) : std::nullopt;
  result = converted ? std::move(*converted) : T();
  return converted.has_value();
}

template <class T>
T GetValue(const ValueMap& self, std::string_view key, T defaultValue = T()) {
  const Value* value = self.Find(key);
  std::optional<T> converted = value ? ConvertValue<T>(*value) : std::nullopt;
  if (value && !converted && !value->IsNone()) MisreadKeys::Add(key);
  return converted ? std::move(*converted) : std::move(defaultValue);
}
inline std::string GetValue(const ValueMap& self, std::string_view key, const char* defaultValue) {
  return GetValue<std::string>(self, key, defaultValue);
}

std::string ToCommaSeparatedString(const ValueList& self);  // "1,,3": none is nothing
