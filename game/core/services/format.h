#pragma once
// Texts with numbered places: Format("{0} of {1}", 3, "ten") is "3 of ten"; "{{" stands for a brace. The text is
// checked when the program is compiled. FormatText takes one that is known only at run time, as translations are.
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "data/text.h"
#include "object/error.h"

std::string FormatText(std::string_view text, std::span<const std::string> values);  // FormatError for a wrong text

namespace detail {
void WrongFormat();  // not constexpr: a wrong text does not compile

template <class... Values>
struct CheckedFormat {
  template <class Text>
  requires std::convertible_to<const Text&, std::string_view>
  consteval CheckedFormat(const Text& text) : Text_(text) {  // NOLINT: made from a text on purpose
    for (size_t i = 0; i < Text_.size(); ++i) {
      const char sign = Text_[i];
      if (sign != '{' && sign != '}') continue;
      if (i + 1 < Text_.size() && Text_[i + 1] == sign) {
        ++i;
        continue;
      }
      size_t number = 0, digits = 0;
      while (sign == '{' && ++i < Text_.size() && Text_[i] >= '0' && Text_[i] <= '9') {
        number = number * 10 + size_t(Text_[i] - '0');
        ++digits;
      }
      if (digits == 0 || i >= Text_.size() || Text_[i] != '}' || number >= sizeof...(Values)) WrongFormat();
    }
  }
  std::string_view Text_;
};

inline std::string FormatValue(std::string_view text) { return std::string(text); }
inline std::string FormatValue(const char* text) { return text; }
inline std::string FormatValue(bool value) { return value ? "True" : "False"; }
template <class T>
requires std::is_arithmetic_v<T> std::string FormatValue(T value) {
  if constexpr (std::is_integral_v<T>) {
    return std::to_string(value);
  } else {
    return NumberText(value);
  }
}
}  // namespace detail

template <class... Values>
std::string Format(detail::CheckedFormat<std::type_identity_t<Values>...> text, const Values&... values) {
  const std::string texts[] = {detail::FormatValue(values)..., {}};
  return FormatText(text.Text_, std::span(texts, sizeof...(Values)));
}
