#include "game/serialization/json/typed_reads.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "data/text.h"

namespace {
std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view Blanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(Blanks);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

template <class T>
std::optional<T> WholeNumber(std::string_view text) {
  text = Trimmed(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T number;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// None for what is no number, true and false included.
std::optional<double> HeldNumber(const Value& value) {
  return value.Visit([]<class T>(const T& held) -> std::optional<double> {
    if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
      return double(held);
    } else {
      return std::nullopt;
    }
  });
}
}  // namespace

namespace {
thread_local MisreadKeys* s_misreadKeys = nullptr;
}  // namespace

MisreadKeys::MisreadKeys() : _outer(std::exchange(s_misreadKeys, this)) {}
MisreadKeys::~MisreadKeys() { s_misreadKeys = _outer; }
void MisreadKeys::Add(std::string_view key) {
  if (s_misreadKeys) s_misreadKeys->_found.emplace(key);
}

namespace detail {
std::optional<bool> ToBool(const Value& value) {
  if (const bool* held = value.Get<bool>()) return *held;
  if (const auto number = HeldNumber(value)) return *number != 0;
  const std::string* text = value.Get<std::string>();
  if (!text) return std::nullopt;
  if (Compare(Trimmed(*text), "true", TextOrder::IgnoreCase) == 0) return true;
  if (Compare(Trimmed(*text), "false", TextOrder::IgnoreCase) == 0) return false;
  return std::nullopt;
}

std::optional<int32_t> ToInt(const Value& value) {
  if (const bool* held = value.Get<bool>()) return *held ? 1 : 0;
  if (const std::string* text = value.Get<std::string>()) return WholeNumber<int32_t>(*text);
  const auto number = HeldNumber(value);
  const double rounded = number ? std::nearbyint(*number) : NAN;  // halves to the even neighbour
  return rounded >= INT32_MIN && rounded <= INT32_MAX ? std::optional(int32_t(rounded)) : std::nullopt;
}

std::optional<double> ToDouble(const Value& value) {
  if (const bool* held = value.Get<bool>()) return *held ? 1 : 0;
  if (const std::string* text = value.Get<std::string>()) return ParseNumber(*text, NumberStyle::Any);
  return HeldNumber(value);
}

std::optional<std::string> ToText(const Value& value) {
  if (value.IsNone()) return std::string();
  if (const std::string* text = value.Get<std::string>()) return *text;
  if (const bool* held = value.Get<bool>()) return *held ? "True" : "False";
  const auto number = HeldNumber(value);
  return number ? std::optional(NumberText(*number)) : std::nullopt;
}

std::optional<std::vector<std::string>> ToTexts(const Value& value) {
  const ValueList* list = value.Get<ValueList>();
  if (!list && !value.IsNone()) return std::nullopt;
  std::vector<std::string> texts;
  if (!list) return texts;
  for (const Value& entry : *list)
    if (std::optional<std::string> text = ToText(entry); text && !entry.IsNone()) texts.push_back(std::move(*text));
  return texts;
}

std::optional<int64_t> ParseMember(std::string_view text, const TypeInfo& enumeration, bool ignoreCase) {
  if (const auto number = WholeNumber<int64_t>(text)) return number;
  const TextOrder order = ignoreCase ? TextOrder::IgnoreCase : TextOrder::Ordinal;
  const auto& members = enumeration.Members();
  int64_t sum = 0;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(',', start), text.size());
    const std::string_view name = Trimmed(text.substr(start, end - start));
    const auto member = std::ranges::find_if(members, [&](auto& one) { return Compare(one.Name, name, order) == 0; });
    if (member == members.end()) return std::nullopt;
    sum |= member->Value;
    start = end + 1;
  }
  return sum;
}

std::optional<int64_t> ToMember(const Value& value, const TypeInfo& enumeration) {
  if (const std::string* text = value.Get<std::string>()) return ParseMember(*text, enumeration, false);
  const std::optional<int32_t> position = ToInt(value);
  std::vector<int64_t> values;
  for (const TypeInfo::Member& member : enumeration.Members()) values.push_back(member.Value);
  std::sort(values.begin(), values.end());
  if (!position || *position < 0 || size_t(*position) >= values.size()) return std::nullopt;
  return values[size_t(*position)];
}
}  // namespace detail

std::string ToCommaSeparatedString(const ValueList& self) {
  std::string text;
  for (const Value& value : self) text += ConvertValue<std::string>(value).value_or("") + ',';
  if (!text.empty()) text.pop_back();
  return text;
}
