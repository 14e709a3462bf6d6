/*
 * Copies the text and puts values in place of numbers in braces. A doubled brace gives a single
 * one; a stray brace throws.
 */
#include "game/core/services/format.h"

#include <charconv>

std::string FormatText(std::string_view text, std::span<const std::string> values) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    const char sign = text[i];
    if (sign != '{' && sign != '}') {
      result += sign;
    } else if (i + 1 < text.size() && text[i + 1] == sign) {
      result += sign;
      ++i;
    } else {
      const size_t end = text.find('}', i);
      // Starts out of range, so "{}" or a number too big to read, which leave it unchanged, end in
      // the error.
      size_t number = values.size();
      if (sign == '{' && end != text.npos) {
        const auto read = std::from_chars(text.data() + i + 1, text.data() + end, number);
        // Refuses "{1x}", where reading stops early.
        if (read.ptr != text.data() + end) number = values.size();
      }
      if (number >= values.size()) throw FormatError("Not a valid format: " + std::string(text));
      result += values[number];
      i = end;
    }
  }
  return result;
}
