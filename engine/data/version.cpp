#include "data/version.h"

#include <charconv>

std::optional<Version> Version::Parse(std::string_view text) {
  Version version;
  size_t count = 0;
  const char *next = text.data(), *end = next + text.size();
  while (count < version.Numbers.size()) {
    int& number = version.Numbers[count++];
    const auto [behind, error] = std::from_chars(next, end, number);
    if (error != std::errc() || number < 0) return {};
    next = behind;
    if (next == end) break;
    if (*next++ != '.') return {};
  }
  return next == end && count >= 2 && !text.ends_with('.') ? std::optional(version) : std::nullopt;
}

std::string Version::Text() const {
  std::string text = std::to_string(Numbers[0]) + "." + std::to_string(Numbers[1]);
  for (size_t i = 2; i < Numbers.size() && Numbers[i] >= 0; ++i) text += "." + std::to_string(Numbers[i]);
  return text;
}
